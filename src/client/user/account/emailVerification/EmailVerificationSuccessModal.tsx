import { Modal } from '#client/components/modal/Modal.tsx';
import { EmailVerificationSuccessContent } from './EmailVerificationSuccessContent.tsx';

export const EmailVerificationSuccessModal = () => (
  <Modal className="EmailVerificationModal EmailVerificationSuccessModal">
    <EmailVerificationSuccessContent />
  </Modal>
);
