import type { MenuEntry, MenuRole } from './hostTypes.ts';
import { formatAccelerator, type PressOptions, toKeyCombination } from './keys.ts';
import type { WindowLine } from './windowLine.ts';

/** An entry as the window draws it. */
export type MenuItem =
  'separator' | { id: number; label: string; keysLabel?: string; checked?: boolean; submenu?: MenuItem[] };

/** The entry that a key press stands for. A press without an entry is only kept from the browser. */
export type Accelerators = Record<string, number | null>;

const IS_MAC = process.platform === 'darwin';

/** Keys for which the browser would open new tabs, its history, downloads and the like, each in a window of its own. */
const BROWSER_KEYS = [
  'CmdOrCtrl+N',
  'CmdOrCtrl+Shift+N',
  'CmdOrCtrl+T',
  'CmdOrCtrl+Shift+T',
  IS_MAC ? 'CmdOrCtrl+Y' : 'CmdOrCtrl+H',
  'CmdOrCtrl+J',
  'CmdOrCtrl+Shift+O',
  'CmdOrCtrl+Shift+Delete',
  'Alt+Home',
  'F1',
];
const NO_ENTRIES: Accelerators = Object.fromEntries(BROWSER_KEYS.map((keys) => [toKeyCombination(keys), null]));

/** `command` is the browser's editing command, which runs unless the page takes the keys. */
type Role = { label: string; accelerator?: string; command?: string };

const ROLES: Record<MenuRole, Role> = {
  quit: { label: 'Quit', accelerator: 'CmdOrCtrl+Q' },
  close: { label: 'Close', accelerator: 'CmdOrCtrl+W' },
  undo: { label: 'Undo', accelerator: 'CmdOrCtrl+Z', command: 'undo' },
  redo: { label: 'Redo', accelerator: 'CmdOrCtrl+Shift+Z', command: 'redo' },
  cut: { label: 'Cut', accelerator: 'CmdOrCtrl+X', command: 'cut' },
  copy: { label: 'Copy', accelerator: 'CmdOrCtrl+C', command: 'copy' },
  paste: { label: 'Paste', accelerator: 'CmdOrCtrl+V', command: 'paste' },
  pasteandmatchstyle: {
    label: 'Paste and Match Style',
    accelerator: 'CmdOrCtrl+Shift+V',
    command: 'pasteAndMatchStyle',
  },
  delete: { label: 'Delete', accelerator: 'Delete', command: 'deleteForward' },
  selectall: { label: 'Select All', accelerator: 'CmdOrCtrl+A', command: 'selectAll' },
  resetzoom: { label: 'Actual Size', accelerator: 'CmdOrCtrl+0' },
  zoomin: { label: 'Zoom In', accelerator: 'CmdOrCtrl+=' },
  zoomout: { label: 'Zoom Out', accelerator: 'CmdOrCtrl+-' },
  togglefullscreen: { label: 'Full Screen', accelerator: IS_MAC ? 'Ctrl+CmdOrCtrl+F' : 'F11' },
  minimize: { label: 'Minimise' },
  window: { label: 'Window' },
  help: { label: 'Help' },
};

type MenuControls = {
  /** The roles that act on the window itself. */
  windowRoles: Partial<Record<MenuRole, () => void>>;
  pressKeys(accelerator: string, options?: PressOptions): void;
};

/** Answers the function that sets the menu. A standard entry does what its keys do: Undo undoes on a board too. */
export function controlMenu(line: WindowLine, { windowRoles, pressKeys }: MenuControls) {
  let menu: MenuItem[] = [];
  let accelerators = NO_ENTRIES;
  let handlers: (() => void)[] = [];

  const postMenu = () => line.post({ menu, accelerators });

  function toItem(entry: MenuEntry): MenuItem {
    if (entry === 'separator') return entry;
    const { label, accelerator, command }: Role = 'role' in entry ? ROLES[entry.role] : entry;
    const item: MenuItem = { id: handlers.length, label, keysLabel: accelerator && formatAccelerator(accelerator) };

    if ('role' in entry) {
      handlers.push(windowRoles[entry.role] ?? (() => accelerator && pressKeys(accelerator, { command })));
    } else {
      item.checked = entry.checked;
      if (accelerator) accelerators[toKeyCombination(accelerator)] = item.id;
      handlers.push(() => {
        if (item.checked !== undefined) {
          item.checked = !item.checked;
          postMenu();
        }
        entry.click?.({ checked: !!item.checked });
      });
    }
    item.submenu = entry.submenu?.map(toItem);
    return item;
  }

  line.on('menu', (id) => handlers[id]?.());
  line.onPageLoad(postMenu);

  return (template: MenuEntry[]) => {
    accelerators = { ...NO_ENTRIES };
    handlers = [];
    menu = template.map(toItem);
    postMenu();
  };
}
