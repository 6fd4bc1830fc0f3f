import { useEffect } from 'react';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { bindShortcuts } from './keyboardShortcuts.ts';

export function WorkspaceKeyboardShortcutHandler() {
  const dispatch = useAppDispatch();
  useEffect(() => dispatch((_dispatch, getState) => bindShortcuts({ dispatch, getState })), [dispatch]);
  return null;
}
