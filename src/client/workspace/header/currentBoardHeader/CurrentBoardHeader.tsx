import { CurrentBoardHeaderStatus } from './CurrentBoardHeaderStatus.tsx';
import { CurrentBoardHeaderTitle } from './CurrentBoardHeaderTitle.tsx';
import './CurrentBoardHeader.scss';

export const CurrentBoardHeader = () => (
  <div className="CurrentBoardHeader">
    <CurrentBoardHeaderTitle />
    <CurrentBoardHeaderStatus />
  </div>
);
