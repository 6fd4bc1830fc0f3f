/*
 * Carries out edits that the native side asks for, from the tablet's menu or a keyboard shortcut.
 * Copy, cut, undo and redo are replayed as DOM events, so that the page's own handlers do the
 * work. A paste inserts either the app's copied elements or the content of the device's clipboard,
 * depending on which changed last. Mark shortcuts use no events and act on the active editors
 * directly.
 */
import { getActiveTiptapEditor } from '../components/documentEditor/store/activeTiptapEditor.ts';
import { getActiveBlockEditor } from '../components/editor/store/activeBlockEditor.ts';
import { unlessRefused } from '../element/actions/RefusedEditError.ts';
import { addFiles } from '../element/attachments/addFiles.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { dataUriToFile } from '../utils/dataUriUtils.ts';
import { getClipboardLastEditedTimestamp } from '../workspace/clipboard/clipboardSelectors.ts';
import { pasteElements } from '../workspace/clipboard/pasteElements.ts';
import type { NativeBridge } from './nativeListeners.ts';
import { getSharedElementLocation } from './shareExtensionActions.ts';

const MARK_SHORTCUTS = ['bold', 'italic', 'underline'];

/** Sends an event to where the browser would: an editor that has the focus hears it first, the board after it. */
const send = (event: Event) => (document.activeElement ?? document).dispatchEvent(event);

/**
 * Copy and cut carry an empty DataTransfer for the handlers to fill; a paste brings the entry
 * under its own type. The event bubbles, so that handlers above the focused element hear it too.
 */
function sendClipboardEvent(eventType: string, entry?: { type: string; value: string }) {
  const clipboardData = new DataTransfer();
  if (entry) clipboardData.setData(entry.type, entry.value);
  send(new ClipboardEvent(eventType, { clipboardData, bubbles: true, cancelable: true }));
}

/**
 * Undo and redo are the same key, told apart by Shift.
 */
const sendUndoKey = (shiftKey: boolean) =>
  send(
    new KeyboardEvent('keydown', { key: 'z', code: 'KeyZ', metaKey: true, shiftKey, bubbles: true, cancelable: true }),
  );

const pasteOwnElements = (): AppThunk => (dispatch) => unlessRefused(() => dispatch(pasteElements()));

const pasteFromDevice = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  // Read before the first wait, so a change of state while the clipboard is being read does not
  // move the picture.
  const location = getSharedElementLocation(getState());
  const entry = await getNativePlugin('Clipboard')
    ?.read()
    .catch(() => undefined);
  // A missing plugin, a failed read and an empty answer all end here, with the app's own elements
  // as the fallback.
  if (!entry) return dispatch(pasteOwnElements());

  const picture = entry.type.startsWith('image/') && (await dataUriToFile(entry.value, 'image'));
  // Without a location for it, a picture is sent as a paste event as well.
  if (picture && location) await dispatch(addFiles({ files: [picture], location }));
  else sendClipboardEvent('paste', entry);
};

/** The tablet's editing menu. Elements never reach the device's clipboard, so the newer of the two is pasted. */
export const attachEditingCommands: NativeBridge = (store) => {
  const plugin = getNativePlugin('EditingAction');
  if (!plugin) return [];

  const listener = plugin.addListener('editAction', ({ action, lastChangedTimestamp }) => {
    if (action === 'copy' || action === 'cut') sendClipboardEvent(action);
    else if (action === 'undo' || action === 'redo') sendUndoKey(action === 'redo');
    else if (action === 'paste') {
      // With nothing copied in the app the time is 0, so the device's clipboard is read. It is
      // read on equal times too, as the comparison is strict.
      const savedTimestamp = getClipboardLastEditedTimestamp(store.getState()) ?? 0;
      void store.dispatch(lastChangedTimestamp < savedTimestamp ? pasteOwnElements() : pasteFromDevice());
    }
  });
  return [listener];
};

const toggleMark =
  (mark: string): AppThunk =>
  (_dispatch, _getState, { nodeEditorStore }) => {
    // The store can be absent, and an editor's schema can lack the mark; both cases are passed
    // over. The block editor knows the same style in capitals, bold as BOLD.
    const editor = nodeEditorStore && getActiveTiptapEditor(nodeEditorStore.getState())?.instance;
    if (editor?.schema.marks[mark]) editor.commands.toggleMark(mark);
    getActiveBlockEditor()?.toggleStyle(mark.toUpperCase());
  };

export const attachKeyboardShortcuts: NativeBridge = ({ dispatch }) => [
  getNativePlugin('KeyboardShortcut')?.addListener('keyboardShortcut', ({ shortcut }) => {
    if (MARK_SHORTCUTS.includes(shortcut)) dispatch(toggleMark(shortcut));
  }),
];
