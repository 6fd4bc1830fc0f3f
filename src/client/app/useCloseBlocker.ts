import { pick } from 'es-toolkit';
import { useEffect } from 'react';
import { electronClearCloseMessage, electronSetCloseMessage } from '#common/electron/electronActions.ts';
import { isDesktopApp } from '../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { isPageRefreshing } from '../routing/pageLoad.ts';
import { useAppDispatch } from '../store/storeHooks.ts';
import type { AppDispatch } from '../store/storeTypes.ts';

/** With `isKept`, it is only about work that lies on this device, and comes back with the page. */
type CloseReason = { title: string; message: string; isKept?: boolean };

/** The shell knows one reason at a time. When that one ends, the next must take its place. */
const openReasons = new Set<CloseReason>();

function askThroughShell(reason: CloseReason, dispatch: AppDispatch) {
  function tellShell() {
    const [first] = openReasons;
    dispatch(first ? electronSetCloseMessage(pick(first, ['title', 'message'])) : electronClearCloseMessage());
  }

  openReasons.add(reason);
  tellShell();
  return () => {
    openReasons.delete(reason);
    tellShell();
  };
}

/** For browsers only: to the shell, the page's veto of a reload would look like a wish to close. */
function askThroughBrowser({ isKept }: CloseReason) {
  const veto = (event: BeforeUnloadEvent) => {
    if (!isKept || !isPageRefreshing()) event.preventDefault();
  };
  window.addEventListener('beforeunload', veto);
  return () => window.removeEventListener('beforeunload', veto);
}

/** While there is a reason, closing or reloading the tab or the desktop window asks first. */
export function useCloseBlocker(reason: CloseReason | undefined) {
  const dispatch = useAppDispatch();

  useEffect(() => {
    if (reason) return isDesktopApp(platformSingleton) ? askThroughShell(reason, dispatch) : askThroughBrowser(reason);
  }, [reason, dispatch]);
}
