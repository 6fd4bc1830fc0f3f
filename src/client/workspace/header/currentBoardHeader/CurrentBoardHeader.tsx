import { CurrentBoardHeaderStatus } from './CurrentBoardHeaderStatus.tsx';
import { CurrentBoardHeaderTitle } from './CurrentBoardHeaderTitle.tsx';
import { MadeWithQuorvineUtil } from './MadeWithQuorvineUtil.tsx';
import { SaveToHomeButton } from './SaveToHomeButton.tsx';
import { HeaderShareAvatars } from './shareUtil/HeaderShareAvatars.tsx';
import { ViewUtil } from './viewUtil/ViewUtil.tsx';
import './CurrentBoardHeader.scss';

export const CurrentBoardHeader = () => (
  <div className="CurrentBoardHeader">
    <CurrentBoardHeaderTitle />
    <CurrentBoardHeaderStatus />
    <ViewUtil />
    <HeaderShareAvatars />
    <SaveToHomeButton />
    <MadeWithQuorvineUtil />
  </div>
);
