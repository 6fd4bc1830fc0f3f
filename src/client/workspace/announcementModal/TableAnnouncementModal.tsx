import type { ManagedModalProps } from '../../components/modal/ModalManager.tsx';
import { ModalName } from '../../components/modal/modalConstants.ts';
import { AnnouncementModal } from './AnnouncementModal.tsx';
import videoSrc from './tableAnnouncement.mp4';

export const TableAnnouncementModal = ({ close }: ManagedModalProps) => (
  <AnnouncementModal
    modalName={ModalName.TABLE_ANNOUNCEMENT}
    videoSrc={videoSrc}
    primaryText="Tables—now in Quorvine 🎉"
    close={close}
  />
);
