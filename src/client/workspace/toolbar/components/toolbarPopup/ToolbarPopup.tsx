/*
 * Shows a tool's popup while the store has it open, in one of two shapes. By default it floats
 * beside the tool's button and closes on a click outside. If a surrounding component provides a
 * frame through the context, that frame receives the content instead and reports back when it has
 * closed.
 */
import { type ComponentType, createContext, type ReactNode, useContext } from 'react';
import { OutsideClickManager } from '#client/components/popupPanel/OutsideClickManager.tsx';
import { PopupVisible } from '#client/components/popupPanel/PopupVisible.tsx';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { FloatingPanel, type FloatingPanelProps } from '#client/components/tooltips/FloatingPanel.tsx';
import { getHeaderAvoidanceInsets } from '#client/components/tooltips/floatingPanelUtils.ts';
import { getCurrentBoard } from '#client/currentBoard/currentBoardIdSelector.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { getToolTooltipPosition } from '../Tool.tsx';
import './ToolbarPopup.scss';

/** What the tools in most popups change. */
const EDITED_ELEMENT = '.canvas-elements .ElementSheet:is(.selected, .editing)';

/**
 * The selector and insets are left out because the popup sets them itself, the selector from
 * buttonSelector.
 */
type ToolbarPopupProps = Omit<FloatingPanelProps, 'selector' | 'insets'> & {
  popupId: string;
  /** What the popup points at. */
  buttonSelector: string;
  ignoredClicksSelector?: string;
  contentClassName?: string;
  closeOnMouseUp?: boolean;
};

/**
 * The frame has to call onClosed, as that is what closes the popup in the store.
 */
export type ToolbarPopupFrame = ComponentType<{
  contentClassName?: string;
  onClosed: () => void;
  children: ReactNode;
}>;

/** A frame that takes the place of the floating panel for the popup of the tool inside. */
export const ToolbarPopupFrameContext = createContext<ToolbarPopupFrame | undefined>(undefined);

function ToolbarPopupContents(props: ToolbarPopupProps) {
  const {
    popupId,
    buttonSelector,
    ignoredClicksSelector,
    closeOnMouseUp,
    className,
    contentClassName,
    children,
    ...panel
  } = props;
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(getGridSize);
  const currentBoard = useAppSelector(getCurrentBoard);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  // Read after the other hooks and before the early return, so the same hooks run with and without
  // a frame. A frame gets only the content, its class and onClosed; settings for the panel's place
  // and for outside clicks have no effect there.
  const Frame = useContext(ToolbarPopupFrameContext);
  if (Frame) {
    const onClosed = () => dispatch(closePopup(popupId, false));
    return <Frame {...{ contentClassName, onClosed }}>{children}</Frame>;
  }

  // Order matters here: position and distance stand before the spread, so callers can override
  // them, while the props after it can't be overridden.
  return (
    <FloatingPanel
      position={getToolTooltipPosition(isMobile)}
      distance={15}
      {...panel}
      selector={buttonSelector}
      besideSelector={EDITED_ELEMENT}
      className={classNames('ToolbarPopup light', className)}
      insets={isMobile ? undefined : getHeaderAvoidanceInsets(gridSize, currentBoard)}
      pollPosition
    >
      <OutsideClickManager
        visible
        {...{ popupId, ignoredClicksSelector, closeOnMouseUp }}
        closePopup={() => dispatch(closePopup(popupId))}
      >
        <div className={classNames('popup-content', contentClassName)}>{children}</div>
      </OutsideClickManager>
    </FloatingPanel>
  );
}

/**
 * The contents are a component of their own so that their hooks and store subscriptions exist only
 * while PopupVisible renders them.
 */
export const ToolbarPopup = (props: ToolbarPopupProps) => (
  <PopupVisible popupId={props.popupId}>
    <ToolbarPopupContents {...props} />
  </PopupVisible>
);
