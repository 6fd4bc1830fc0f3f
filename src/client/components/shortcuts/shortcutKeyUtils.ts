/**
 * Translates key names into the text for the user's platform. Two tables, one mostly of words and
 * one mostly of symbols, are turned by `convertBy` into two converters with the same signature, so
 * a caller can swap them.
 */
type KeyTable = readonly { keys: readonly string[]; mac: string; other: string }[];

const COMMAND_KEYS = ['⌘', 'cmd', 'command'];
const OPTION_KEYS = ['⌥', 'alt', 'opt', 'option'];

const WORDS: KeyTable = [
  { keys: ['ctrl'], mac: 'ctrl', other: 'ctrl' },
  { keys: COMMAND_KEYS, mac: '⌘', other: 'ctrl' },
  { keys: OPTION_KEYS, mac: 'option', other: 'alt' },
];

const SYMBOLS: KeyTable = [
  { keys: ['ctrl'], mac: '⌃', other: '⌃' },
  { keys: COMMAND_KEYS, mac: '⌘', other: '⌃' },
  { keys: OPTION_KEYS, mac: '⌥', other: 'alt' },
  { keys: ['shift'], mac: '⇧', other: '⇧' },
  { keys: ['return'], mac: '⏎', other: '⏎' },
  { keys: ['tab'], mac: '⇥', other: '⇥' },
];

/**
 * Only the searched key is lowercased, so `keys` must be written in lower case. Off the Mac, "CMD"
 * gives "ctrl" from `WORDS`; "Enter" is in no row and comes back unchanged.
 */
const convertBy = (table: KeyTable) => (key: string, isMac: boolean) =>
  table.find(({ keys }) => keys.includes(key.toLowerCase()))?.[isMac ? 'mac' : 'other'] ?? key;

export const convertKeyToEnvironment = convertBy(WORDS);
export const convertKeyToEnvironmentSymbol = convertBy(SYMBOLS);

/** These characters sit low in their line, and are lifted to the middle of their key. */
export const shiftUp = (key: string) => key === '<' || key === '>';
