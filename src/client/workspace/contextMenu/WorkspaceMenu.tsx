import { pick } from 'es-toolkit';
import { useEffect, useRef, useState } from 'react';
import { ContextMenu } from '../../components/contextMenu/ContextMenu.tsx';
import { getShownRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getBoardMenuEntries } from './boardMenuEntries.ts';
import { getCanvasMenuEntries } from './canvasMenuEntries.tsx';
import { getElementMenuEntries } from './elementMenuEntries.tsx';
import { MenuColorPicker } from './MenuColorPicker.tsx';
import type { ColorTarget, MenuContext, OpenMenu } from './menuContext.ts';
import './WorkspaceMenu.scss';

const MENU_ENTRIES = { board: getBoardMenuEntries, canvas: getCanvasMenuEntries, element: getElementMenuEntries };

export function WorkspaceMenu({ menu, onClose }: { menu: OpenMenu; onClose: () => void }) {
  const dispatch = useAppDispatch();
  const [colorTarget, setColorTarget] = useState<ColorTarget>();
  const isHandedOver = useRef(false);
  // The menu follows the whole state: an entry may depend on anything, and it is open only for a moment.
  const state = useAppSelector((current: RootState) => current, { devModeChecks: { identityFunctionCheck: 'never' } });

  const context: MenuContext = {
    state,
    location: menu.location,
    run: (action) => void unlessRefused(() => dispatch(action)),
    pickColor(target) {
      isHandedOver.current = true;
      setColorTarget(target);
    },
  };
  const items = getShownRows(MENU_ENTRIES[menu.kind](context));
  const isEmpty = items.length === 0;

  // Somebody else may delete the selection from under the menu.
  useEffect(() => {
    if (isEmpty) onClose();
  }, [isEmpty, onClose]);

  if (colorTarget) return <MenuColorPicker target={colorTarget} position={menu.position} onClose={onClose} />;
  const handleClose = () => isHandedOver.current || onClose();
  return (
    !isEmpty && (
      <ContextMenu {...pick(menu, ['id', 'className', 'position', 'trigger'])} items={items} onClose={handleClose} />
    )
  );
}
