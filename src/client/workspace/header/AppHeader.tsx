import { memo } from 'react';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '../preview/previewSelector.ts';
import { hasBoardHeader } from '../workspaceSelector.ts';
import { CurrentBoardHeader } from './currentBoardHeader/CurrentBoardHeader.tsx';
import { WorkspaceToolsHeader } from './workspaceToolsHeader/WorkspaceToolsHeader.tsx';

const hasToolsHeader = (state: RootState) =>
  !getCurrentUserIsGuest(state) &&
  !isPublishPreviewModeEnabledSelector(state) &&
  !isPlatformIframe(getPlatformDetailsSelector(state));

export const AppHeader = memo(function AppHeader() {
  const showTools = useAppSelector(hasToolsHeader);
  const showBoard = useAppSelector(hasBoardHeader);

  return (
    <header className="AppHeader">
      {showTools && <WorkspaceToolsHeader />}
      {showBoard && <CurrentBoardHeader isAlone={!showTools} />}
    </header>
  );
});
