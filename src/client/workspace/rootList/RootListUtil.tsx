import { type ReactNode, useRef } from 'react';
import { PopupPanel } from '../../components/popupPanel/PopupPanel.tsx';
import { useElementDropTarget } from '../../element/dnd/useElementDropTarget.ts';
import { classNames } from '../../utils/classNames.ts';
import { HeaderUtil, HeaderUtilPopupButton } from '../header/HeaderUtil.tsx';
import type { RootListDropTarget } from './rootListDropTarget.ts';
import { staysOpen } from './rootListPopup.ts';
import { useClosePopupWhenEmptied, useRootBoardFetch } from './useRootList.ts';
import './RootListUtil.scss';

type RootListUtilProps = {
  className: string;
  popupClassName?: string;
  label: string;
  popupId: string;
  rootId: string;
  count: number;
  dropTarget: RootListDropTarget;
  buttonContent: ReactNode;
  /** What the popup shows. */
  children: ReactNode;
};

const IGNORED_CLICKS = '.Toolbar, .ToolbarPopup, .BreadcrumbEntry, .Board, .Alias, .ContextMenu, .FullScreenModal';

/** A button that takes drops for one of the user's root boards, and opens a popup with that board's list. */
export function RootListUtil(props: RootListUtilProps) {
  const { label, popupId, rootId, count } = props;
  const targetRef = useRef<HTMLDivElement>(null);
  const { isHovered, canDrop } = useElementDropTarget(props.dropTarget, { rootId }, targetRef);
  useRootBoardFetch(rootId);
  useClosePopupWhenEmptied(popupId, count);

  return (
    <HeaderUtil className={classNames('RootListUtil', props.className, { 'can-drop': canDrop, hovered: isHovered })}>
      <div ref={targetRef} className="drop-target-wrapper">
        <HeaderUtilPopupButton
          className="button-quick-notes"
          label={label}
          popupId={popupId}
          stayActivePredicate={staysOpen}
        >
          {props.buttonContent}
        </HeaderUtilPopupButton>
      </div>
      <PopupPanel
        popupId={popupId}
        className={props.popupClassName}
        ignoredClicksSelector={IGNORED_CLICKS}
        closeOnMouseUp
      >
        {props.children}
      </PopupPanel>
    </HeaderUtil>
  );
}
