import { OutsideClickManager } from '../../../../components/popupPanel/OutsideClickManager.tsx';
import { PopupVisible } from '../../../../components/popupPanel/PopupVisible.tsx';
import { closePopup } from '../../../../components/popupPanel/popupActions.ts';
import { FloatingPanel, type FloatingPanelProps } from '../../../../components/tooltips/FloatingPanel.tsx';
import { getHeaderAvoidanceInsets } from '../../../../components/tooltips/floatingPanelUtils.ts';
import { TooltipPosition } from '../../../../components/tooltips/tooltipConstants.ts';
import { getCurrentBoard } from '../../../../currentBoard/currentBoardIdSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { classNames } from '../../../../utils/classNames.ts';
import { getGridSize } from '../../../../utils/grid/gridSizeSelector.ts';
import './ToolbarPopup.scss';

type ToolbarPopupProps = Omit<FloatingPanelProps, 'selector' | 'insets'> & {
  popupId: string;
  /** What the popup points at. */
  buttonSelector: string;
  ignoredClicksSelector?: string;
  closeOnMouseUp?: boolean;
};

function ToolbarPopupContents(props: ToolbarPopupProps) {
  const { popupId, buttonSelector, ignoredClicksSelector, closeOnMouseUp, className, children, ...panel } = props;
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(getGridSize);
  const currentBoard = useAppSelector(getCurrentBoard);

  return (
    <FloatingPanel
      position={TooltipPosition.RIGHT}
      distance={15}
      {...panel}
      selector={buttonSelector}
      className={classNames('ToolbarPopup light', className)}
      insets={getHeaderAvoidanceInsets(gridSize, currentBoard)}
      pollPosition
    >
      <OutsideClickManager
        visible
        {...{ popupId, ignoredClicksSelector, closeOnMouseUp }}
        closePopup={() => dispatch(closePopup(popupId))}
      >
        <div className="popup-content">{children}</div>
      </OutsideClickManager>
    </FloatingPanel>
  );
}

export const ToolbarPopup = (props: ToolbarPopupProps) => (
  <PopupVisible popupId={props.popupId}>
    <ToolbarPopupContents {...props} />
  </PopupVisible>
);
