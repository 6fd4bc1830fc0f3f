import { useEffect } from 'react';
import { liveCollaborationStore } from '#client/remoteActivity/liveCollaboration/liveCollaborationStore.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { updateCursor } from '#common/users/liveCursor/liveCursorActions.ts';
import { CURSOR_TYPES, type CursorType } from '#common/users/liveCursor/liveCursorConstants.ts';
import { TOOL_MODES, type ToolMode } from '../drawingEditor/drawingEditorConstants.ts';
import { type Broadcast, broadcastPaths } from './broadcastPaths.ts';

const CURSOR_TYPE_BY_MODE = {
  [TOOL_MODES.DRAW]: CURSOR_TYPES.PEN,
  [TOOL_MODES.ERASE]: CURSOR_TYPES.ERASER,
  [TOOL_MODES.SELECT]: CURSOR_TYPES.POINTER,
};

/** Shows an editor's strokes, and the tool in hand, to the others on the board. */
export function LiveDrawingCollaborationManager({
  store,
  editedDrawingId,
  gridSize,
  toolMode,
}: Broadcast & { toolMode: ToolMode }) {
  const userId = useAppSelector(getCurrentUserId);

  useEffect(
    () => broadcastPaths({ store, editedDrawingId, gridSize }, liveCollaborationStore.dispatch),
    [store, editedDrawingId, gridSize],
  );

  useEffect(() => {
    const show = (cursorType: CursorType) => void liveCollaborationStore.dispatch(updateCursor({ cursorType, userId }));
    show(CURSOR_TYPE_BY_MODE[toolMode]);
    return () => show(CURSOR_TYPES.POINTER);
  }, [toolMode, userId]);

  return null;
}
