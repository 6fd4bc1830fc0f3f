import { useEffect } from 'react';
import { redirectToCurrentBoard } from '../../../routing/navigationActions.ts';
import { useAppDispatch } from '../../../store/storeHooks.ts';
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
