import type { ReactNode } from 'react';
import { Modal } from '../../components/modal/Modal.tsx';
import { classNames } from '../../utils/classNames.ts';

type AdminDashboardModalProps = { className?: string; closeModal: () => void; wide?: boolean; children: ReactNode };

export const AdminDashboardModal = ({ className, closeModal, wide, children }: AdminDashboardModalProps) => (
  <Modal className={classNames('AdminDashboardModal', className, { wide })} overlay close={closeModal}>
    {children}
  </Modal>
);
