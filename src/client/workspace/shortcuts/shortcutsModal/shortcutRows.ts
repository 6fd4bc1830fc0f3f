import type { GESTURE_PICTURES } from './gesturePictures.tsx';

/** `shortcuts` are shown side by side, as alternatives or as a family. */
export type ShortcutRow = { name: string; shortcuts: string[][] };

/** `detail` says what to do, after the key that is held meanwhile. */
export type GestureRow = { name: string; heldKey?: string; detail: string; picture: keyof typeof GESTURE_PICTURES };

type ShortcutSection = { title: string; rows: ShortcutRow[] };

/** "cmd alt H" is one shortcut of three keys. */
const keys = (name: string, ...shortcuts: string[]): ShortcutRow => ({
  name,
  shortcuts: shortcuts.map((shortcut) => shortcut.split(' ')),
});

export const GESTURE_ROWS: GestureRow[] = [
  { name: 'New note', detail: 'Double-click the board', picture: 'doubleClick' },
  { name: 'Drag a copy', heldKey: 'alt', detail: 'and drag', picture: 'dragCopy' },
  { name: 'Add to the selection', heldKey: 'cmd', detail: 'and click', picture: 'clickSeveral' },
  { name: 'Move in a straight line', heldKey: 'shift', detail: 'and drag', picture: 'dragStraight' },
  { name: 'Move the canvas by hand', heldKey: 'space', detail: 'and drag', picture: 'dragCanvas' },
  { name: 'Open a menu on a touch screen', detail: 'Tap with two fingers', picture: 'tapWithTwo' },
];

export const getShortcutSections = (isMac: boolean, create = isMac ? 'ctrl cmd' : 'ctrl alt'): ShortcutSection[] => [
  {
    title: 'Create and edit',
    rows: [
      keys('New note, board', `${create} N`, `${create} B`),
      keys('New column', `${create} G`),
      keys('Add an image', `${create} I`),
      keys('New note below', 'cmd return'),
      keys('New note beside', 'alt return'),
      keys('Edit the selected card', 'return'),
      keys('Undo', 'cmd Z'),
      keys('Redo', 'cmd shift Z'),
      keys('Cut', 'cmd X'),
      keys('Copy', 'cmd C'),
      keys('Paste', 'cmd V'),
      keys('Duplicate', 'cmd D'),
      keys('Move to trash', 'del'),
    ],
  },
  {
    title: 'Tables',
    rows: [
      keys('Edit the cell', 'return'),
      keys('New line in a cell', 'cmd return'),
      keys('Add a row', 'alt ↑', 'alt ↓'),
      keys('Add a column', 'alt ←', 'alt →'),
      keys('Delete rows or columns', 'cmd backspace'),
      keys('Select the whole row or column', 'shift space', 'ctrl space'),
      keys('Fill down', 'cmd D'),
    ],
  },
  {
    title: 'Select',
    rows: [
      keys('Next, previous element', 'tab', 'shift tab'),
      keys('To its tools, and back', 'alt F10'),
      keys('Select all', 'cmd A'),
      keys('Stop editing, deselect', 'esc'),
    ],
  },
  {
    title: 'Text',
    rows: [
      keys('Bold', 'cmd B'),
      keys('Italic', 'cmd I'),
      keys('Underline', 'cmd U'),
      keys('Strikethrough', 'cmd shift X'),
      keys('Link', 'cmd K'),
      keys('Large heading', 'cmd shift 1'),
      keys('Heading', 'cmd shift 2'),
      keys('Bulleted list', 'cmd shift 8'),
      keys('Numbered list', 'cmd shift 7'),
    ],
  },
  {
    title: 'To-dos',
    rows: [
      keys('Indent, unindent', 'tab', 'shift tab'),
      keys('Mark as done', 'cmd .'),
      keys('Set a due date', 'cmd shift 2'),
      keys('Assign, after a space', '@'),
    ],
  },
  {
    title: 'Arrange',
    rows: [
      keys('Nudge', '← ↑ ↓ →'),
      keys('Nudge further', 'shift ← ↑ ↓ →'),
      keys('Bring forward', 'cmd shift ↑'),
      keys('Send backward', 'cmd shift ↓'),
      keys('Lock or unlock position', 'alt `'),
      keys('Group into a column', `${create} G`),
      keys('Align left, right', 'alt A', 'alt D'),
      keys('Align top, bottom', 'alt W', 'alt S'),
      keys('Center horizontally, vertically', 'alt H', 'alt V'),
      keys('Distribute horizontally', 'cmd alt H'),
      keys('Distribute vertically', 'cmd alt V'),
    ],
  },
  {
    title: 'Draw',
    rows: [
      keys('Draw on the board', 'D', 'P'),
      keys('Pen, select, eraser', 'P', 'V', 'E'),
      keys('Stroke size', '1', '2', '3', '4'),
      keys('Color, previous color', 'C', 'X'),
      keys('Save the drawing', 'esc'),
    ],
  },
  {
    title: 'Get around',
    rows: [
      keys('Search', 'cmd F'),
      keys('Open the selected board', 'space'),
      keys('Go to the parent board', 'cmd U'),
      keys('Go back down', 'cmd shift U'),
      keys('Back, forward', 'cmd [', 'cmd ]'),
      keys('Show or hide Unsorted', 'cmd \\'),
    ],
  },
  {
    title: 'View',
    rows: [
      keys('Zoom in, out', 'cmd +', 'cmd -'),
      keys('Actual size', 'cmd 0'),
      keys('Zoom to fit', 'Z'),
      keys('Present', 'cmd alt P'),
      keys('Smaller interface', 'cmd shift <'),
      keys('Larger interface', 'cmd shift >'),
      keys('Light or dark theme', 'cmd shift D'),
      keys('Settings', 'cmd ,'),
      keys('Keyboard shortcuts', '/'),
    ],
  },
];
