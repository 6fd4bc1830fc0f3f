import { type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { OutsideClickManager } from '../popupPanel/OutsideClickManager.tsx';
import './ContextMenu.scss';

export type ContextMenuItem = { label: string; onSelect: () => void };

type ContextMenuProps = { position: Point; items: ContextMenuItem[]; onClose: () => void };

const KEY_STEPS: Partial<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

function moveFocus(event: KeyboardEvent<HTMLElement>) {
  const step = KEY_STEPS[event.key];
  if (!step) return;
  event.preventDefault();
  event.stopPropagation();

  const buttons = [...event.currentTarget.querySelectorAll('button')];
  const index = buttons.findIndex((button) => button.matches(':focus'));
  buttons.at((index + step) % buttons.length)?.focus();
}

/** Opens at a point of the window, and stays inside that. */
export function ContextMenu({ position: { x, y }, items, onClose }: ContextMenuProps) {
  const menuRef = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => menuRef.current?.focus(), []);

  return createPortal(
    <OutsideClickManager visible closePopup={onClose}>
      <div
        ref={menuRef}
        className="ContextMenu"
        role="menu"
        tabIndex={-1}
        style={{ translate: `min(${x}px, 100vw - 100%) min(${y}px, 100vh - 100%)` }}
        // React would hand these on to whatever holds the menu's owner.
        onMouseDown={stopEventPropagation}
        onClick={stopEventPropagation}
        onKeyDown={moveFocus}
      >
        {items.map(({ label, onSelect }) => (
          <button
            key={label}
            type="button"
            role="menuitem"
            onClick={() => {
              onClose();
              onSelect();
            }}
          >
            {label}
          </button>
        ))}
      </div>
    </OutsideClickManager>,
    document.body,
  );
}
