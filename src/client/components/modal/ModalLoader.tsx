import { Spinner } from '../loaders/Spinner.tsx';
import './ModalLoader.scss';

export const ModalLoader = () => (
  <div className="ModalLoader">
    <Spinner />
  </div>
);
