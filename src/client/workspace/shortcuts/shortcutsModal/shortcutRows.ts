/** `shortcuts` are shown side by side, as alternatives or as a family; a gesture is told in words after its keys. */
export type ShortcutRow = { name: string; shortcuts?: string[][]; gesture?: string };

type ShortcutSection = { title: string; rows: ShortcutRow[] };

/** "cmd alt H" is one shortcut of three keys. */
const keys = (name: string, ...shortcuts: string[]): ShortcutRow => ({
  name,
  shortcuts: shortcuts.map((shortcut) => shortcut.split(' ')),
});

const gesture = (name: string, text: string, ...shortcuts: string[]) => ({
  ...keys(name, ...shortcuts),
  gesture: text,
});

export const getShortcutSections = (isMac: boolean, create = isMac ? 'ctrl cmd' : 'ctrl alt'): ShortcutSection[] => [
  {
    title: 'Create and edit',
    rows: [
      gesture('New note', 'Double-click the board'),
      keys('New note, board, column', `${create} N`, `${create} B`, `${create} G`),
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
      gesture('Drag a copy', 'and drag', 'alt'),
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
      keys('Select all', 'cmd A'),
      gesture('Add to the selection', 'and click', 'cmd'),
      keys('Stop editing, deselect', 'esc'),
    ],
  },
  {
    title: 'Text',
    rows: [
      keys('Bold', 'cmd B'),
      keys('Italic', 'cmd I'),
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
      gesture('Nudge further', 'and an arrow', 'shift'),
      gesture('Move in a straight line', 'and drag', 'shift'),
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
      gesture('Move the canvas by hand', 'and drag', 'space'),
      gesture('Open a menu on a touch screen', 'Tap with two fingers'),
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
