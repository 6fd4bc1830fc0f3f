import type { RefObject } from 'react';
import { CANVAS_VIEWPORT_ID } from '#client/canvas/utils/canvasConstants.ts';
import { getKeyNames, isTyping } from '#client/utils/keyboard/keyBindings.ts';
import { hasArrowKeyCode, hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { useCapturedKeyDown } from '#client/utils/keyboard/useCapturedKeyDown.ts';
import { STROKE_SIZES, TOOL_MODES } from './drawingEditorConstants.ts';
import type { DrawingEditor } from './useDrawingEditor.ts';

type Commands = Map<string, () => void>;

const ZOOM_KEYS = ['plus', '=', '-', '0'];
const doNothing = () => {};
const bind = (keys: string, command: () => void) => keys.split(' ').map((key) => [key, command] as const);

function getPlainCommands(editor: DrawingEditor): Commands {
  const { toolMode, setToolMode, store } = editor;
  const chooseSize = (size: number) => () => {
    editor.setStrokeSize(size);
    setToolMode(TOOL_MODES.DRAW);
  };

  return new Map([
    ...bind('s v', () => setToolMode(TOOL_MODES.SELECT)),
    ...bind('d p m b', () => setToolMode(TOOL_MODES.DRAW)),
    ...bind('e', () => setToolMode(TOOL_MODES.ERASE)),
    ...bind('x', editor.switchToPreviousColor),
    ...bind('c', () => {
      if (toolMode === TOOL_MODES.DRAW) editor.setOpenPopup(editor.openPopup === 'color' ? undefined : 'color');
    }),
    ...Object.values(STROKE_SIZES).flatMap((size, index) => bind(`${index + 1}`, chooseSize(size))),
    ...bind('backspace delete', () => store.removePaths(editor.selectedIds)),
    ...bind('escape', toolMode === TOOL_MODES.SELECT ? () => editor.select(new Set()) : editor.saveAndClose),
  ]);
}

function getModifiedCommands({ store, saveAndClose }: DrawingEditor, { shiftKey }: KeyboardEvent): Commands {
  const replay = (step: () => void) => () => {
    store.cancelPath();
    step();
  };

  return new Map([
    ...bind('s', saveAndClose),
    ...bind('z', replay(shiftKey ? store.redoPath : store.undoPath)),
    ...bind('y', replay(store.redoPath)),
    // Copying and pasting do nothing: the browser's own would reach the board.
    ...bind('c x v a', doNothing),
  ]);
}

/** The key by its place, for layouts with other letters or with the digits under Shift. */
function getKey({ key, keyCode }: KeyboardEvent) {
  const character = String.fromCharCode(keyCode);
  return (/[A-Z1-4]/.test(character) ? character : key).toLowerCase();
}

function isForSomethingElse(event: KeyboardEvent, { store }: DrawingEditor, canvas: Element | null) {
  const key = getKey(event);
  const dialog = event.target instanceof Element && event.target.closest('[role$="dialog"]');
  if (isTyping(event) || (dialog && !dialog.contains(canvas))) return true;
  // The space bar presses the button that has the focus, moves the board by hand, and closes a sketch, but not amid a stroke.
  if (key === ' ') return !store.getCurrentPath() || !!canvas?.closest(`#${CANVAS_VIEWPORT_ID}`);
  if (key === 'escape') return !!document.querySelector('[data-closable]');
  const isZoomKey = getKeyNames(event).some((name) => ZOOM_KEYS.includes(name));
  return hasCommandModifier(event) && (isZoomKey || (event.shiftKey && ['c', 'd'].includes(key)));
}

/** Hears the keys before the board does, and keeps them from it: undo takes back a stroke, not an edit of the board. */
export function useDrawingEditorKeyboardEventHandler(editor: DrawingEditor, canvasRef: RefObject<Element | null>) {
  useCapturedKeyDown((event) => {
    if (isForSomethingElse(event, editor, canvasRef.current)) return;
    event.stopPropagation();
    if (event.altKey) return;

    const isModified = hasCommandModifier(event);
    const command = (isModified ? getModifiedCommands(editor, event) : getPlainCommands(editor)).get(getKey(event));
    // In Firefox, "/" and "'" would open its quick find.
    const isPlainCharacter = !isModified && event.key.length === 1;
    if (command || isPlainCharacter || (isModified && hasArrowKeyCode(event))) event.preventDefault();
    command?.();
  });
}
