import { useState } from 'react';
import { Link } from '#client/routing/Link.tsx';
import { withQuery } from '#client/routing/locationUtils.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { ROUTE_QUERY_KEYS } from '#client/routing/routingConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { AUTH_FLOWS } from '#common/auth/authConstants.ts';
import { getReturnUrl } from '../../returnUrl.ts';
import { SocialSignInButtons } from '../../social/SocialSignInButtons.tsx';
import { withoutOauthError } from '../../social/socialOauthError.ts';
import { startSocialSignIn } from '../../social/socialSignInActions.ts';
import { AuthModal, type AuthScreenProps } from '../AuthModal.tsx';
import { useLeaveIfSignedIn } from '../useLeaveIfSignedIn.ts';
import { LoginForm } from './LoginForm.tsx';

export function Login({ location, route, close }: AuthScreenProps) {
  const dispatch = useAppDispatch();
  const [socialAttempts, setSocialAttempts] = useState(0);
  const registerUrl = withQuery(`/${route.registerPath ?? 'register'}`, withoutOauthError(location.query));
  if (useLeaveIfSignedIn()) return null;

  return (
    <AuthModal location={location} route={route} close={close} heading={<h1>Log in to Quorvine</h1>}>
      {location.state?.isBoardDenied && (
        <p className="reason">This board is private, or no longer published. Log in if it is shared with you.</p>
      )}
      {location.query[ROUTE_QUERY_KEYS.INVITE_CODE] && <p className="reason">Log in to accept the invitation.</p>}
      {getReturnUrl(location.query)?.startsWith(ROUTE_PATHS.VERIFY_EMAIL) && (
        <p className="reason">Log in to verify your email address.</p>
      )}
      {location.state?.isSessionEnded && (
        <p className="reason">You have been logged out. Log in to carry on where you were.</p>
      )}
      <section>
        {/* The form begins anew, so that a password refused before does not hide what came of the attempt. */}
        <LoginForm key={socialAttempts} query={location.query} opensByItself={location.state?.isSessionEnded} />
      </section>
      <SocialSignInButtons
        verb="Log in"
        onChoose={(provider) => {
          setSocialAttempts(socialAttempts + 1);
          dispatch(startSocialSignIn(provider, AUTH_FLOWS.SIGN_IN));
        }}
      />
      <p className="other-way-in">
        Don't have an account? <Link to={registerUrl}>Sign up now</Link>
      </p>
    </AuthModal>
  );
}
