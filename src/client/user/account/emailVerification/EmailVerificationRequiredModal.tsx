import { AuthenticatedContainer } from '#client/auth/AuthenticatedContainer.tsx';
import type { AuthScreenProps } from '#client/auth/modals/AuthModal.tsx';
import { Modal } from '#client/components/modal/Modal.tsx';
import { EmailVerificationRequiredContent } from './EmailVerificationRequiredContent.tsx';
import './EmailVerificationModal.scss';

export const EmailVerificationRequiredModal = ({ close }: Partial<AuthScreenProps>) => (
  <AuthenticatedContainer>
    <Modal className="EmailVerificationRequiredModal" overlay close={close}>
      <EmailVerificationRequiredContent close={close} />
    </Modal>
  </AuthenticatedContainer>
);
