import type { ReactNode } from 'react';
import type { IconName } from '../icons/iconSets.ts';

type Labelled = { className?: string; label: string; icon?: IconName };

/** What a phone offers of the element menu, in its order. */
export const PHONE_ENTRIES = ['cut', 'copy', 'paste', 'duplicate', 'group', 'lock', 'front', 'back', 'trash'] as const;

export type ContextMenuItem = Labelled & {
  phoneId?: (typeof PHONE_ENTRIES)[number];
  onSelect: () => void;
  shortcut?: readonly string[];
  /** Given, true or false, by an entry that switches something on and off. */
  active?: boolean;
  isFatal?: boolean;
};

export type ContextSubmenu = Labelled & { items: ContextMenuRows };

/** A row that draws itself. A click on one of its buttons closes the menu. */
type ContextMenuView = { id: string; view: ReactNode };

export const MENU_DIVIDER = 'divider';

type ContextMenuRow = ContextMenuItem | ContextSubmenu | ContextMenuView | typeof MENU_DIVIDER;

/** Rows that are switched off are left out, and so are dividers with nothing to divide. */
export type ContextMenuRows = readonly (ContextMenuRow | false | null | undefined | '')[];

export function getShownRows(rows: ContextMenuRows): ContextMenuRow[] {
  const shown = rows.flatMap((row) => row || []);
  const first = shown.findIndex((row) => row !== MENU_DIVIDER);
  return shown.filter(
    (row, index) =>
      row !== MENU_DIVIDER || (index > first && first >= 0 && (shown[index + 1] ?? MENU_DIVIDER) !== MENU_DIVIDER),
  );
}
