import { Icon } from '../components/icons/Icon.tsx';
import './UpdateIllustration.scss';

export const UpdateIllustration = ({ className }: { className: string }) => (
  <div className={`UpdateIllustration ${className}`}>
    <Icon name="modal-toolbar-download" />
  </div>
);
