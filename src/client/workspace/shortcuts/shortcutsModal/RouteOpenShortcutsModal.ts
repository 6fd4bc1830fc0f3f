import { useEffect } from 'react';
import { redirectToCurrentBoard } from '#client/routing/navigationActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { openShortcutsModal } from '../workspaceShortcutActions.ts';

/** Lets a link open the modal over the current board, without leaving an entry in the history. */
export function RouteOpenShortcutsModal() {
  const dispatch = useAppDispatch();

  useEffect(() => {
    dispatch(redirectToCurrentBoard());
    dispatch(openShortcutsModal());
  }, [dispatch]);

  return null;
}
