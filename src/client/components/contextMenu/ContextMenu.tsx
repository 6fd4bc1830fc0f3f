import { type KeyboardEvent, type MouseEvent, useRef } from 'react';
import { createPortal } from 'react-dom';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { OutsideClickManager } from '../popupPanel/OutsideClickManager.tsx';
import { ContextMenuPanel } from './ContextMenuPanel.tsx';
import type { ContextMenuRows } from './contextMenuTypes.ts';
import './ContextMenu.scss';

/** A button that opens and closes the menu, and under which it hangs. */
export type MenuTrigger = { popupId: string; width: number };

type ContextMenuProps = {
  id?: string;
  className?: string;
  position: Point;
  trigger?: MenuTrigger;
  items: ContextMenuRows;
  onClose: () => void;
};

/** In pixels. A release nearer than this to where the menu opened is only the end of the opening click. */
const DRAG_DISTANCE = 8;

const getButton = ({ target }: MouseEvent) => (target instanceof Element ? target.closest('button') : null);

/** Opens at a point of the window, and stays inside that. */
export function ContextMenu({ id, className, position: { x, y }, trigger, items, onClose }: ContextMenuProps) {
  const isOpeningPress = useRef(true);

  // These events end here: React would hand them on to whatever holds the menu's owner.
  const handlers = {
    onDoubleClick: stopEventPropagation,
    onMouseDown(event: MouseEvent) {
      event.stopPropagation();
      isOpeningPress.current = false;
    },
    onMouseUp(event: MouseEvent) {
      const isDragged = Math.hypot(event.clientX - x, event.clientY - y) > DRAG_DISTANCE;
      if (isOpeningPress.current && isDragged) getButton(event)?.click();
      isOpeningPress.current = false;
    },
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      event.stopPropagation();
      if (!isOpeningPress.current) getButton(event)?.click();
    },
    onClick(event: MouseEvent) {
      event.stopPropagation();
      if (getButton(event)?.matches(':not([aria-haspopup])')) onClose();
    },
    onKeyDown(event: KeyboardEvent) {
      if (event.key !== 'Escape') event.stopPropagation();
    },
  };

  return createPortal(
    <OutsideClickManager visible popupId={trigger?.popupId} closePopup={onClose}>
      <div id={id} className={className} {...handlers}>
        <ContextMenuPanel items={items} anchor={{ left: x + (trigger?.width ?? 0), right: x, top: y }} focus="panel" />
      </div>
    </OutsideClickManager>,
    document.body,
  );
}
