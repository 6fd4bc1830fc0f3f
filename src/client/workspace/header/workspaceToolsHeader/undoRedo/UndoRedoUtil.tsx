import type { Editor } from '@tiptap/core';
import { sendAmplitudeEvent } from '#client/analytics/analyticsGateway.ts';
import { useTiptapActiveEditorSelector } from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { Icon } from '#client/components/icons/Icon.tsx';
import { isPlatformMac } from '#client/platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { selectCanRedo, selectCanUndo } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { HeaderUtil, HeaderUtilButton } from '../../HeaderUtil.tsx';

/** Typing that is not saved yet has no step of its own, but goes back all the same. A comment has one only once it is sent. */
const hasUnsavedTyping = (editor: Editor | undefined) =>
  !!editor &&
  !('submitOnDone' in editor.commands) &&
  editor.storage.externalStoreSynchroniser?.isSaved(editor.state.doc) === false;

export function UndoRedoUtil() {
  const dispatch = useAppDispatch();
  const isTypingUnsaved = useTiptapActiveEditorSelector(hasUnsavedTyping);
  const canUndo = useAppSelector(selectCanUndo) || isTypingUnsaved;
  const canRedo = useAppSelector(selectCanRedo);
  const isMac = isPlatformMac(useAppSelector(getPlatformDetailsSelector));
  const redoShortcut = isMac ? ['command', 'shift', 'z'] : ['ctrl', 'y'];

  function undo() {
    dispatch(undoAction());
    sendAmplitudeEvent({ eventType: 'Clicked undo button' });
  }

  function redo() {
    dispatch(redoAction());
    sendAmplitudeEvent({ eventType: 'Clicked redo button' });
  }

  return (
    <HeaderUtil className="UndoRedoUtil">
      <HeaderUtilButton label="Undo" shortcut={['command', 'z']} disabled={!canUndo} onClick={undo}>
        <Icon name="nav-undo" />
      </HeaderUtilButton>
      <HeaderUtilButton label="Redo" shortcut={redoShortcut} disabled={!canRedo} onClick={redo}>
        <Icon name="nav-redo" />
      </HeaderUtilButton>
    </HeaderUtil>
  );
}
