import { Icon } from '../components/icons/Icon.tsx';
import './UpdateIllustration.scss';

export const UpdateIllustration = () => (
  <div className="UpdateIllustration">
    <Icon name="modal-toolbar-download" />
  </div>
);
