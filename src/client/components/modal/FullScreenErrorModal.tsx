import { classNames } from '../../utils/classNames.ts';
import { Icon } from '../icons/Icon.tsx';
import { Modal, type ModalProps } from './Modal.tsx';
import './FullScreenErrorModal.scss';

export const FullScreenErrorModal = ({
  className,
  overlay,
  close,
  children,
}: Pick<ModalProps, 'className' | 'overlay' | 'close' | 'children'>) => (
  <Modal className={classNames('FullScreenErrorModal', className)} role="alertdialog" overlay={overlay} close={close}>
    <div className="logo">
      <Icon name="error-alert" />
    </div>
    {children}
  </Modal>
);
