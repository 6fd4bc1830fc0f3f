import { memo } from 'react';
import { isCurrentBoardRoot } from '../../element/board/boardSelector.ts';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '../preview/previewSelector.ts';
import { CurrentBoardHeader } from './currentBoardHeader/CurrentBoardHeader.tsx';
import { WorkspaceToolsHeader } from './workspaceToolsHeader/WorkspaceToolsHeader.tsx';

const hasToolsHeader = (state: RootState) =>
  !getCurrentUserIsGuest(state) &&
  !isPublishPreviewModeEnabledSelector(state) &&
  !isPlatformIframe(getPlatformDetailsSelector(state));

export const AppHeader = memo(function AppHeader() {
  const showTools = useAppSelector(hasToolsHeader);
  const isRoot = useAppSelector(isCurrentBoardRoot);

  return (
    <header className="AppHeader">
      {showTools && <WorkspaceToolsHeader />}
      {!isRoot && <CurrentBoardHeader isAlone={!showTools} />}
    </header>
  );
});
