import type { ReactNode } from 'react';
import { Modal } from '../../components/modal/Modal.tsx';
import { classNames } from '../../utils/classNames.ts';

type AdminDashboardModalProps = { closeModal: () => void; wide?: boolean; children: ReactNode };

export const AdminDashboardModal = ({ closeModal, wide, children }: AdminDashboardModalProps) => (
  <Modal className={classNames('AdminDashboardModal', { wide })} overlay close={closeModal}>
    {children}
  </Modal>
);
