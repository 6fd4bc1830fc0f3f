import { FullScreenErrorModal } from './FullScreenErrorModal.tsx';
import { Modal, type ModalProps } from './Modal.tsx';

export type RouteModalRootProps = ModalProps & { isError?: boolean };

export const RouteModalRoot = ({ isError, overlay = true, ...props }: RouteModalRootProps) =>
  isError ? <FullScreenErrorModal {...props} overlay={overlay} /> : <Modal {...props} overlay={overlay} />;
