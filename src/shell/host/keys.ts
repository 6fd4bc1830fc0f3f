// An accelerator is modifiers and a key joined by "+". "CmdOrCtrl" is Command on macOS and Control elsewhere.
import type { Session } from '#chromium/pipe.ts';

const IS_MAC = process.platform === 'darwin';

/** The modifiers in the order in which the window names them. `bit` is the browser's. */
const MODIFIERS = [
  { name: 'Ctrl', bit: 2, symbol: '⌃' },
  { name: 'Meta', bit: 4, symbol: '⌘' },
  { name: 'Alt', bit: 1, symbol: '⌥' },
  { name: 'Shift', bit: 8, symbol: '⇧' },
];

/** Letters and digits have the code of their character. */
const KEY_CODES: Record<string, number> = { Delete: 46, F12: 123, '=': 187, '-': 189 };

function parse(accelerator: string) {
  const parts = accelerator.replace('CmdOrCtrl', IS_MAC ? 'Meta' : 'Ctrl').split('+');
  return { key: parts.at(-1) ?? '', modifiers: MODIFIERS.filter(({ name }) => parts.includes(name)) };
}

export function formatAccelerator(accelerator: string) {
  const { key, modifiers } = parse(accelerator);
  return modifiers.map(({ name, symbol }) => (IS_MAC ? symbol : `${name}+`)).join('') + key;
}

/** The form in which the window looks a key press up: "ctrl+alt+i". */
export function toKeyCombination(accelerator: string) {
  const { key, modifiers } = parse(accelerator);
  return [...modifiers.map(({ name }) => name), key].join('+').toLowerCase();
}

export type PressOptions = { command?: string; isForBrowser?: boolean };

export async function pressKeys(page: Session, accelerator: string, { command, isForBrowser }: PressOptions = {}) {
  const { key, modifiers } = parse(accelerator);
  const keyCode = KEY_CODES[key] ?? key.charCodeAt(0);
  const name = key.length === 1 && !accelerator.includes('Shift') ? key.toLowerCase() : key;
  const event = {
    // The page knows a key by its name, and the browser by its code. On macOS the browser takes none, so the page has it.
    key: isForBrowser && !IS_MAC ? undefined : name,
    modifiers: modifiers.reduce((bits, { bit }) => bits | bit, 0),
    windowsVirtualKeyCode: keyCode,
    // Without this code the browser takes no shortcut of its own from the key.
    nativeVirtualKeyCode: keyCode,
  };
  // Only macOS needs the command: elsewhere the keys bring it with them.
  const commands = IS_MAC && command ? [command] : [];
  await page.send('Input.dispatchKeyEvent', { ...event, type: 'rawKeyDown', commands });
  await page.send('Input.dispatchKeyEvent', { ...event, type: 'keyUp' });
}
