import { useState } from 'react';
import { logoutAndStay } from '#client/auth/authLogoutActions.ts';
import { AccountScreen } from '#client/auth/modals/AccountScreen.tsx';
import { SignedInPage } from '#client/auth/SignedInPage.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { withQuery } from '#client/routing/locationUtils.ts';
import type { RouteViewProps } from '#client/routing/matchRoutes.ts';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getResponseStatusCode } from '#client/utils/errorUtil.ts';
import { EMAIL_VERIFICATION_ERRORS } from '#common/users/emailVerificationConstants.ts';
import { getCurrentUserEmail } from '../../currentUserSelector.ts';
import { verifyEmail } from '../../emailVerificationService.ts';

const FAILURE_URL = withQuery(ROUTE_PATHS.VERIFICATION_FAILURE, {
  errorCode: String(EMAIL_VERIFICATION_ERRORS.CODE_INVALID),
});

function VerifyEmailForm({ code }: { code?: string }) {
  const dispatch = useAppDispatch();
  const email = useAppSelector(getCurrentUserEmail);
  const [status, setStatus] = useState<'ready' | 'busy' | 'failed' | 'refused'>('ready');
  const leaveFor = (url: string) => dispatch(navigateToUrl(url, { replaceUrl: true }));

  function verify() {
    setStatus('busy');
    verifyEmail(code).then(
      () => leaveFor(ROUTE_PATHS.VERIFICATION_SUCCESS),
      (error) => {
        const answer = getResponseStatusCode(error);
        if (answer === 400) leaveFor(FAILURE_URL);
        else setStatus(answer === 403 ? 'refused' : 'failed');
      },
    );
  }

  if (status === 'refused') {
    return (
      <AccountScreen heading="Verify your email">
        <p>
          You are logged in as <b>{email}</b>. The email address belongs to another account.
        </p>
        <StyledButton className="primary full-width" autoFocus onClick={() => dispatch(logoutAndStay())}>
          Log in to that account
        </StyledButton>
      </AccountScreen>
    );
  }

  return (
    <AccountScreen heading="Verify your email">
      <p>Did you choose this email address for your account? Then please confirm it.</p>
      {status === 'failed' && (
        <p className="error" role="alert">
          Something went wrong. Please try again.
        </p>
      )}
      <StyledButton className="primary full-width" autoFocus busy={status === 'busy'} onClick={verify}>
        Verify email
      </StyledButton>
    </AccountScreen>
  );
}

/**
 * Where the link of a verification mail leads. Programs that only follow links must not verify an address, nor must
 * somebody with whose address a stranger has signed up: so the account is logged in to first.
 */
export const VerifyEmailModal = ({ location }: Pick<RouteViewProps, 'location'>) => (
  <SignedInPage>
    <VerifyEmailForm code={location.query.code} />
  </SignedInPage>
);
