import { Fragment, type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef, useState } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { Icon } from '../icons/Icon.tsx';
import { ShortcutKeyGroup } from '../shortcuts/ShortcutKeyGroup.tsx';
import {
  type ContextMenuItem,
  type ContextMenuRows,
  type ContextSubmenu,
  getShownRows,
  MENU_DIVIDER,
} from './contextMenuTypes.ts';

/** In window pixels. The panel opens to the right of it, or to the left where there is no room. */
type Anchor = { left: number; right: number; top: number };

type PanelProps = {
  items: ContextMenuRows;
  anchor: Anchor;
  focus?: 'panel' | 'firstEntry';
  /** Only a submenu has a way back. */
  onBack?: () => void;
};

type OpenSubmenu = Pick<PanelProps, 'anchor' | 'focus'> & { label: string; button: HTMLElement };

const WINDOW_MARGIN = 8;

function place(panel: HTMLElement, { left, right, top }: Anchor) {
  const { offsetWidth: width, offsetHeight: height } = panel;
  const end = window.innerWidth - WINDOW_MARGIN;
  // A tablet that is turned upright may leave the anchor outside.
  const x = right + width > end ? Math.min(left, end) - width : right;
  const y = Math.min(top, window.innerHeight - height - WINDOW_MARGIN);
  panel.style.left = `${Math.max(WINDOW_MARGIN, x)}px`;
  panel.style.top = `${Math.max(WINDOW_MARGIN, y)}px`;
}

function moveFocus(event: KeyboardEvent<HTMLElement>) {
  const buttons = [...event.currentTarget.querySelectorAll('button')];
  const index = buttons.findIndex((button) => button.matches(':focus'));
  const [next, previous] = [(index + 1) % buttons.length, Math.max(index, 0) - 1];
  const tab = event.shiftKey ? previous : next;
  const target = { ArrowDown: next, ArrowUp: previous, Tab: tab, Home: 0, End: -1 }[event.key];
  if (target === undefined) return;
  event.preventDefault();
  buttons.at(target)?.focus();
}

const EntryLabel = ({ icon, label }: Pick<ContextMenuItem, 'icon' | 'label'>) => (
  <>
    <span className="entry-icon">{icon && <Icon name={icon} />}</span>
    <span className="entry-label">{label}</span>
  </>
);

function Entry({ item, onHover }: { item: ContextMenuItem; onHover: () => void }) {
  const { active, shortcut } = item;
  const role = active === undefined ? { role: 'menuitem' } : { role: 'menuitemcheckbox', 'aria-checked': active };
  return (
    <button
      type="button"
      {...role}
      className={classNames('ContextMenuItem', item.className, {
        fatal: item.isFatal,
        ContextMenuItemToggle: active !== undefined,
      })}
      onClick={() => item.onSelect()}
      onMouseEnter={onHover}
    >
      <EntryLabel {...item} />
      <span className="entry-end" aria-hidden>
        {active ? <Icon name="block-style-tick" /> : <ShortcutKeyGroup shortcut={shortcut} size="small" />}
      </span>
    </button>
  );
}

type SubmenuEntryProps = { item: ContextSubmenu; isOpen: boolean; onOpen: (submenu: OpenSubmenu) => void };

function SubmenuEntry({ item, isOpen, onOpen }: SubmenuEntryProps) {
  const open = (button: HTMLElement, focus?: PanelProps['focus']) =>
    onOpen({ label: item.label, button, anchor: button.getBoundingClientRect(), focus });
  const isFromKeyboard = ({ type, detail }: MouseEvent) => type === 'click' && detail === 0;
  const handlePointer = (event: MouseEvent<HTMLElement>) =>
    open(event.currentTarget, isFromKeyboard(event) ? 'firstEntry' : undefined);

  return (
    <button
      type="button"
      role="menuitem"
      aria-haspopup="menu"
      aria-expanded={isOpen}
      className={classNames('ContextMenuItem', item.className)}
      onClick={handlePointer}
      onMouseEnter={handlePointer}
      onKeyDown={({ key, currentTarget }) => key === 'ArrowRight' && open(currentTarget, 'firstEntry')}
    >
      <EntryLabel {...item} />
      <span className="entry-end submenu-arrow" />
    </button>
  );
}

export function ContextMenuPanel({ items, anchor: { left, right, top }, focus, onBack }: PanelProps) {
  const panelRef = useRef<HTMLDivElement>(null);
  const [submenu, setSubmenu] = useState<OpenSubmenu>();
  const rows = getShownRows(items);
  const openRow = rows.find(
    (row): row is ContextSubmenu => row !== MENU_DIVIDER && 'items' in row && row.label === submenu?.label,
  );

  useLayoutEffect(() => {
    const placePanel = () => panelRef.current && place(panelRef.current, { left, right, top });
    placePanel();
    window.addEventListener('resize', placePanel);
    return () => window.removeEventListener('resize', placePanel);
  });

  useLayoutEffect(() => {
    if (focus) (focus === 'panel' ? panelRef.current : panelRef.current?.querySelector('button'))?.focus();
  }, [focus]);

  function closeSubmenu() {
    submenu?.button.focus();
    setSubmenu(undefined);
  }

  return (
    <>
      <div
        ref={panelRef}
        className="ContextMenu"
        role="menu"
        aria-label={onBack ? undefined : 'Actions'}
        tabIndex={-1}
        onKeyDown={(event) => (event.key === 'ArrowLeft' ? onBack?.() : moveFocus(event))}
      >
        {rows.map((row, index) => {
          if (row === MENU_DIVIDER) return <hr key={index} />;
          if ('view' in row) return <Fragment key={row.id}>{row.view}</Fragment>;
          if ('items' in row)
            return <SubmenuEntry key={row.label} item={row} isOpen={row === openRow} onOpen={setSubmenu} />;
          return <Entry key={row.label} item={row} onHover={closeSubmenu} />;
        })}
      </div>
      {submenu && openRow && (
        <ContextMenuPanel
          key={submenu.label}
          items={openRow.items}
          anchor={submenu.anchor}
          focus={submenu.focus}
          onBack={closeSubmenu}
        />
      )}
    </>
  );
}
