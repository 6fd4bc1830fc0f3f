import { CONTACT_SUPPORT_LINK } from '#client/analytics/supportChat/contactSupportLink.ts';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { Modal } from '#client/components/modal/Modal.tsx';
import type { LocationQuery } from '#client/routing/locationUtils.ts';
import { useLocation } from '#client/routing/routerHooks.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { EMAIL_VERIFICATION_ERRORS } from '#common/users/emailVerificationConstants.ts';
import { leaveVerificationResult } from './emailVerificationActions.ts';
import '#client/auth/modals/AuthModal.scss';

/** The query is decoded already. */
function getErrorMessage({ errorCode = '', email }: LocationQuery) {
  switch (Number.parseInt(errorCode, 10)) {
    case EMAIL_VERIFICATION_ERRORS.CODE_REQUIRED:
      return 'A verification code was not provided.';
    case EMAIL_VERIFICATION_ERRORS.CODE_INVALID:
      return 'The verification code was not valid.';
    case EMAIL_VERIFICATION_ERRORS.USER_NO_LONGER_EXISTS:
      return (
        <>
          The user '<b>{email}</b>' no longer exists
        </>
      );
    default:
      return 'An unknown error occurred.  Please try again later.';
  }
}

export function EmailVerificationFailureModal() {
  const dispatch = useAppDispatch();
  const { query } = useLocation();

  return (
    <Modal className="EmailVerificationModal AuthModal AccountScreen">
      <div className="logo">
        <Button className="actionable" aria-label="Go to Quorvine" onClick={() => dispatch(leaveVerificationResult())}>
          <Icon name="quorvine-logo-medium" />
        </Button>
      </div>
      <h2 className="heading with-icon">
        <Icon name="cross-large" />
        Verification failed
      </h2>
      <p>Your email address could not be verified:</p>
      <p>{getErrorMessage(query)}</p>
      <p className="other-way-in">
        Need help? <a {...CONTACT_SUPPORT_LINK}>Contact support</a>
      </p>
    </Modal>
  );
}
