import { omit } from 'es-toolkit';
import { getSignInProviderName, OAUTH_ERROR } from '#common/auth/authConstants.ts';
import type { LocationQuery } from '../../routing/locationUtils.ts';

const CANCELLATIONS: readonly string[] = [OAUTH_ERROR.ACCESS_DENIED, OAUTH_ERROR.USER_CANCELLED_AUTHORIZE];

/** For links to the other forms, where the failure would be out of place. */
export const withoutOauthError = (query: LocationQuery): LocationQuery =>
  omit(query, ['error', 'email', 'provider', 'original-email', 'new-email']);

function getOauthErrorMessage(query: LocationQuery) {
  const { error, email, 'original-email': originalEmail, 'new-email': newEmail } = query;
  const provider = getSignInProviderName(query.provider);
  const failure = `Something went wrong during ${provider} sign in`;

  switch (error) {
    case OAUTH_ERROR.UNREGISTERED_USER:
      return email ? `The email ${email} is not registered` : 'That email is not registered';
    case OAUTH_ERROR.CONFIRMATION_FAILURE:
      return `Failed to register the ${email || provider} account`;
    case OAUTH_ERROR.EMAIL_CONFLICT:
      return originalEmail && newEmail
        ? `Your ${provider} Sign In email has changed, from "${originalEmail}" to "${newEmail}" but another account is already using the new email.  Please contact support to resolve this issue.`
        : failure;
    case OAUTH_ERROR.UNAVAILABLE:
      return `${failure}: it is not set up here. Please use your email address.`;
    default:
      return failure;
  }
}

/** What the address says of a sign-in through an outside service that has failed. Cancelling is no failure. */
export const getSocialOauthError = (query: LocationQuery) =>
  query.error && !CANCELLATIONS.includes(query.error) ? { message: getOauthErrorMessage(query) } : undefined;
