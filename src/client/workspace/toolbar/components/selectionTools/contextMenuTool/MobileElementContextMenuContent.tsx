import { useState } from 'react';
import { getShownRows, PHONE_ENTRIES } from '#client/components/contextMenu/contextMenuTypes.ts';
import { Icon } from '#client/components/icons/Icon.tsx';
import { unlessRefused } from '#client/element/actions/RefusedEditError.ts';
import { SheetMenu, type SheetMenuItem } from '#client/mobile/structural/sheet/menu/SheetMenu.tsx';
import type { AppStore } from '#client/store/createAppStore.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { getElementMenuEntries } from '#client/workspace/contextMenu/elementMenuEntries.tsx';

function getMenuItems({ dispatch, getState }: AppStore): SheetMenuItem[] {
  const rows = getElementMenuEntries({
    state: getState(),
    run: (action) => void unlessRefused(() => dispatch(action)),
    // None of the phone's entries picks a colour.
    pickColor: () => undefined,
  });
  const entries = getShownRows(rows).filter((row) => typeof row === 'object' && 'onSelect' in row);

  return PHONE_ENTRIES.flatMap((id) => entries.filter(({ phoneId }) => phoneId === id)).map(
    ({ label, icon, isFatal, onSelect }) => ({
      label,
      icon: icon && <Icon name={icon} />,
      onClick: onSelect,
      isFatal,
      dismissSheetOnSelect: true,
    }),
  );
}

export function MobileElementContextMenuContent() {
  const store = useAppStore();
  // The entries are read once, so that they do not change while the sheet slides away.
  const [menuItems] = useState(() => getMenuItems(store));
  return <SheetMenu menuItems={menuItems} />;
}
