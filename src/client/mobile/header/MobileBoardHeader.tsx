import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { breadcrumbSelector } from '../../workspace/breadcrumbs/breadcrumbSelector.ts';
import { useMissingAncestorsFetch } from '../../workspace/breadcrumbs/useMissingAncestorsFetch.ts';
import { CurrentBoardHeaderTitle } from '../../workspace/header/currentBoardHeader/CurrentBoardHeaderTitle.tsx';
import { SaveToHomeButton } from '../../workspace/header/currentBoardHeader/SaveToHomeButton.tsx';
import { canShareCurrentBoard } from '../../workspace/header/currentBoardHeader/shareUtil/boardAvatarsSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '../../workspace/preview/previewSelector.ts';
import { hasBoardHeader } from '../../workspace/workspaceSelector.ts';
import { MobileBoardHeaderBackButton } from './backButtons.tsx';
import { MobileHeader } from './MobileHeader.tsx';
import { MobileShareUtil } from './MobileShareUtil.tsx';

const ExitPreviewButton = lazyView(() => import('../../workspace/preview/ExitPreviewButton.tsx'), 'ExitPreviewButton');

export function MobileBoardHeader() {
  const hasContent = useAppSelector(hasBoardHeader);
  const isPreview = useAppSelector(isPublishPreviewModeEnabledSelector);
  const canShare = useAppSelector(canShareCurrentBoard);
  useMissingAncestorsFetch(useAppSelector(breadcrumbSelector));
  if (!hasContent) return <MobileHeader className="MobileBoardHeader" />;

  return (
    <MobileHeader className="MobileBoardHeader">
      <div className="left-section">
        <MobileBoardHeaderBackButton />
        <SaveToHomeButton />
      </div>
      {/* biome-ignore lint/a11y: only keeps the header from ending the renaming */}
      <div className="board-title" onClick={stopEventPropagation}>
        <CurrentBoardHeaderTitle />
      </div>
      <div className="MobileHeaderRightSection right-section">
        {canShare && <MobileShareUtil />}
        {isPreview && <ExitPreviewButton />}
      </div>
    </MobileHeader>
  );
}
