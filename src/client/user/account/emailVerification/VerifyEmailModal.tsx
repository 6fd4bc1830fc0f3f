import { useState } from 'react';
import { AccountModal } from '#client/auth/modals/AccountModal.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { withQuery } from '#client/routing/locationUtils.ts';
import type { RouteViewProps } from '#client/routing/matchRoutes.ts';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { getResponseStatusCode } from '#client/utils/errorUtil.ts';
import { EMAIL_VERIFICATION_ERRORS } from '#common/users/emailVerificationConstants.ts';
import { verifyEmail } from '../../emailVerificationService.ts';

const FAILURE_URL = withQuery(ROUTE_PATHS.VERIFICATION_FAILURE, {
  errorCode: String(EMAIL_VERIFICATION_ERRORS.CODE_INVALID),
});

/** Where the link of a verification mail leads. Programs that only follow links must not verify an address. */
export function VerifyEmailModal({ location }: Pick<RouteViewProps, 'location'>) {
  const dispatch = useAppDispatch();
  const [status, setStatus] = useState<'ready' | 'busy' | 'failed'>('ready');
  const leaveFor = (url: string) => dispatch(navigateToUrl(url, { replaceUrl: true }));

  function verify() {
    setStatus('busy');
    verifyEmail(location.query.code).then(
      () => leaveFor(ROUTE_PATHS.VERIFICATION_SUCCESS),
      (error) => (getResponseStatusCode(error) === 400 ? leaveFor(FAILURE_URL) : setStatus('failed')),
    );
  }

  return (
    <AccountModal heading="Verify your email">
      <p>Did you sign up with this email address? Then please confirm it.</p>
      {status === 'failed' && (
        <p className="error" role="alert">
          Something went wrong. Please try again.
        </p>
      )}
      <StyledButton className="primary full-width" autoFocus busy={status === 'busy'} onClick={verify}>
        Verify email
      </StyledButton>
    </AccountModal>
  );
}
