import { AUTH_PAGES, GOOGLE_AUTHORISATION_ROUTE, SOCIAL_SIGN_IN_ROUTE } from '#common/api/authApi.ts';
import { GOOGLE_CONTACTS_ROUTE } from '#common/api/usersApi.ts';
import { getSignInProviderName, OAUTH_ERROR } from '#common/auth/authConstants.ts';
import { readText } from '../../http/input.ts';
import { type GuestCall, Redirect, type Route } from '../../http/route.ts';

const startSignIn = ({ params, query }: GuestCall) =>
  new Redirect(AUTH_PAGES.LOGIN, {
    error: OAUTH_ERROR.UNAVAILABLE,
    provider: getSignInProviderName(params.provider),
    from: readText(query, 'from'),
  });

function startAuthorisation({ query, getAppOrigin }: GuestCall) {
  const url = URL.parse(readText(query, 'origin') ?? '');
  const isOwn = url?.href.startsWith(`${getAppOrigin()}/`);
  return new Redirect(url && isOwn ? url.href : '/');
}

/** No outside identity service is set up, so every way there leads straight back. */
export const socialRoutes: Route[] = [
  { method: 'GET', path: `${SOCIAL_SIGN_IN_ROUTE}/:provider`, access: 'open', handle: startSignIn },
  { method: 'GET', path: GOOGLE_AUTHORISATION_ROUTE, access: 'open', handle: startAuthorisation },
  { method: 'GET', path: GOOGLE_CONTACTS_ROUTE, handle: () => [] },
];
