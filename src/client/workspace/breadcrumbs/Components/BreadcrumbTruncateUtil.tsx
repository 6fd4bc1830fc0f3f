import { useEffect, useRef } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupPanel } from '#client/components/popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '#client/components/popupPanel/PopupToolButton.tsx';
import { closePopup, openPopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { makeCanDropFn, preventLinePredicate } from '#client/element/dnd/dropPredicates.ts';
import { type DropTargetConfig, useElementDropTarget } from '#client/element/dnd/useElementDropTarget.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { DropHoverType } from '#common/elements/elementConstants.ts';
import { BreadcrumbEntry } from './BreadcrumbEntry.tsx';
import type { BreadcrumbPathEntry } from './breadcrumbListSelector.ts';
import './BreadcrumbTruncateUtil.scss';

const POPUP_ID = PopupId.BREADCRUMB_TRUNCATE_MENU;

/** The menu only gives access to its entries, which take the drops. */
const MENU_TARGET: DropTargetConfig<undefined> = {
  hoverType: DropHoverType.NONE,
  canDrop: makeCanDropFn([preventLinePredicate]),
  drop: () => undefined,
  isHovered: (monitor) => monitor.isOver() && monitor.canDrop(),
};

/** Holds the entries that the header has no room for. It is open while a drag is over its button or its menu. */
export function BreadcrumbTruncateUtil({ entries }: { entries: BreadcrumbPathEntry[] }) {
  const dispatch = useAppDispatch();
  const nodeRef = useRef<HTMLDivElement>(null);
  const { isHovered } = useElementDropTarget(MENU_TARGET, undefined, nodeRef);

  useEffect(() => {
    if (!isHovered) return undefined;
    dispatch(openPopup(POPUP_ID));
    return () => void dispatch(closePopup(POPUP_ID, false));
  }, [dispatch, isHovered]);

  return (
    <div ref={nodeRef} className={classNames('BreadcrumbTruncateUtil', { 'hovered can-drop': isHovered })}>
      <PopupToolButton popupId={POPUP_ID} aria-label="More boards" icon={<Icon name="menu-ellipsis" />} />
      <PopupPanel popupId={POPUP_ID} className="BreadcrumbTruncatePopupPanel" closeOnMouseUp>
        <div className="BreadcrumbTruncateUtilPopupContent">
          {entries.map((entry) => (
            <BreadcrumbEntry key={entry.elementId} entry={entry} />
          ))}
        </div>
      </PopupPanel>
    </div>
  );
}
