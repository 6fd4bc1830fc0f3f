import { DesktopReactionPopupContent } from '../../components/emoji/popup/DesktopReactionPopupContent.tsx';
import { OutsideClickManager } from '../../components/popupPanel/OutsideClickManager.tsx';
import { closePopup } from '../../components/popupPanel/popupActions.ts';
import { getPopupIdTriggerClass } from '../../components/popupPanel/popupConstants.ts';
import { FloatingPanel } from '../../components/tooltips/FloatingPanel.tsx';
import { getHeaderAvoidanceInsets } from '../../components/tooltips/floatingPanelUtils.ts';
import { TooltipPosition } from '../../components/tooltips/tooltipConstants.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';

const MobileReactionSheet = lazyView(
  () => import('../../components/emoji/popup/MobileReactionSheet.tsx'),
  'MobileReactionSheet',
);

export function ElementReactionPopup({ popupId, elementIds }: { popupId: string; elementIds: string[] }) {
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(getGridSize);
  const currentBoard = useAppSelector(getCurrentBoard);
  // Only this popup closes: the comment or note may itself stand in one.
  const close = () => dispatch(closePopup(popupId, false));

  if (useAppSelector(selectIsMobileAppMode)) {
    return (
      <MobileReactionSheet instanceId={elementIds[0]} onClosed={close}>
        <DesktopReactionPopupContent elementIds={elementIds} />
      </MobileReactionSheet>
    );
  }

  return (
    <FloatingPanel
      className="ReactionPopup light no-padding"
      selector={`.${getPopupIdTriggerClass(popupId)}`}
      position={TooltipPosition.RIGHT}
      distance={15}
      insets={getHeaderAvoidanceInsets(gridSize, currentBoard)}
      pollPosition
    >
      <OutsideClickManager visible popupId={popupId} closePopup={close}>
        <DesktopReactionPopupContent elementIds={elementIds} closePopup={close} />
      </OutsideClickManager>
    </FloatingPanel>
  );
}
