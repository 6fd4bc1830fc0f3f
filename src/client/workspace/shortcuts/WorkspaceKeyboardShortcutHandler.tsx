import { useEffect } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { rIC } from '../../utils/rIC.ts';
import { bindShortcuts } from './keyboardShortcuts.ts';
import { LoadableShortcutsModal } from './shortcutsModal/loadableShortcutsViews.ts';

/** Milliseconds after which the list of the shortcuts is fetched, so that it opens at once. */
const PRELOAD_DELAY = 5 * SECOND;

export function WorkspaceKeyboardShortcutHandler() {
  const dispatch = useAppDispatch();
  useEffect(() => dispatch((_dispatch, getState) => bindShortcuts({ dispatch, getState })), [dispatch]);
  useEffect(() => {
    const timer = setTimeout(() => rIC(LoadableShortcutsModal.preload), PRELOAD_DELAY);
    return () => clearTimeout(timer);
  }, []);
  return null;
}
