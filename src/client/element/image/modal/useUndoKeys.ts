import { useEffect, useState } from 'react';
import { useAppStore } from '#client/store/storeHooks.ts';
import { bindKeys } from '#client/utils/keyboard/keyBindings.ts';
import { getEditedElementIds } from '#client/utils/socket/editedElementIds.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { getRecordedPairs, getUndoRedoState } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { getCurrentTransactionId } from '#client/utils/undoRedo/undoRedoTransactionManager.ts';

/** Takes back what has been done to the picture since it was opened. An earlier step would change what lies behind. */
export function useUndoKeys(elementId: string, isActive: boolean) {
  const { dispatch, getState } = useAppStore();
  const [stepBefore] = useState(getCurrentTransactionId);

  useEffect(() => {
    if (!isActive) return undefined;
    const replay = (stack: 'undoStack' | 'redoStack', action: typeof undoAction) => (event: KeyboardEvent) => {
      // On a Mac, the browser would open its history, or the tab that was closed last.
      event.preventDefault();
      const step = getUndoRedoState(getState()).get(stack).last() ?? 0;
      const ids = getRecordedPairs(getState(), step).flatMap(({ undo }) => getEditedElementIds(undo));
      if (step > stepBefore && ids.includes(elementId)) dispatch(action());
    };
    return bindKeys([
      { keys: ['command+z', 'ctrl+z'], handle: replay('undoStack', undoAction) },
      { keys: ['command+shift+z', 'ctrl+shift+z', 'command+y', 'ctrl+y'], handle: replay('redoStack', redoAction) },
    ]);
  }, [dispatch, getState, elementId, isActive, stepBefore]);
}
