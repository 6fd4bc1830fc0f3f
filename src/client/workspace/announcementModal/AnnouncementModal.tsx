import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { Modal, type ModalProps } from '../../components/modal/Modal.tsx';
import './AnnouncementModal.scss';

type AnnouncementModalProps = ModalProps & { videoSrc: string; primaryText: string };

/** Shows a new feature in a silent film. */
export const AnnouncementModal = ({ videoSrc, primaryText, ...modalProps }: AnnouncementModalProps) => (
  <Modal className="AnnouncementModal" overlay padding={false} {...modalProps}>
    <div className="video-container">
      <video width={640} height={400} autoPlay muted loop playsInline>
        <source src={videoSrc} type="video/mp4" />
      </video>
    </div>
    <h2 className="primary-text">{primaryText}</h2>
    <StyledButton className="primary" onClick={modalProps.close}>
      Check it out
    </StyledButton>
  </Modal>
);
