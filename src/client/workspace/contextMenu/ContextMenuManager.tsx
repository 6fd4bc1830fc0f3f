import { useEffect, useState } from 'react';
import { returnFocusToElement } from '../../canvas/keyboard/stepThroughElements.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import type { OpenMenu } from './menuContext.ts';
import { BOARD_SURFACES, prepareMenu } from './menuOpening.ts';

export const LoadableWorkspaceMenu = lazyView(() => import('./WorkspaceMenu.tsx'), 'WorkspaceMenu');

/** Opens the canvas and element menus. A view with a menu of its own stops the event's propagation. */
export function ContextMenuManager() {
  const dispatch = useAppDispatch();
  const [menu, setMenu] = useState<OpenMenu & { openedAt: number }>();

  useEffect(() => {
    function handleContextMenu(event: MouseEvent) {
      const prepared = dispatch(prepareMenu(event));
      if (prepared) event.preventDefault();
      setMenu(prepared && { ...prepared, openedAt: event.timeStamp });
    }
    window.addEventListener('contextmenu', handleContextMenu);
    return () => window.removeEventListener('contextmenu', handleContextMenu);
  }, [dispatch]);

  // A wheel that scrolls the board closes the menu: the board would move away from under it.
  useEffect(() => {
    if (!menu) return;
    const handleWheel = ({ target }: WheelEvent) => {
      if (target instanceof Element && target.closest(BOARD_SURFACES)) setMenu(undefined);
    };
    window.addEventListener('wheel', handleWheel, { passive: true });
    return () => window.removeEventListener('wheel', handleWheel);
  }, [menu]);

  function close() {
    setMenu(undefined);
    dispatch(returnFocusToElement());
  }
  return menu && <LoadableWorkspaceMenu key={menu.openedAt} menu={menu} onClose={close} />;
}
