import { isApple } from './keyboardUtility.ts';
import { KEY_CODES } from './keyConstants.ts';

/** Modifiers and a key joined by "+": "command+shift+z". "command" is the Meta key on every platform. */
export type KeyCombination = string;

const KEY_NAMES: Record<string, string> = {
  ArrowUp: 'up',
  ArrowDown: 'down',
  ArrowLeft: 'left',
  ArrowRight: 'right',
  Delete: 'del',
  Enter: 'return',
  ' ': 'space',
  '+': 'plus',
};

const PUNCTUATION_CODES: Record<string, string> = { Comma: ',', Period: '.', Backquote: '`' };

/** Latin keyboards have these signs in other places, with letters such as "ü" here. Those of other scripts lack them. */
const SIGN_CODES: Record<string, string> = {
  Slash: '/',
  Backslash: '\\',
  BracketLeft: '[',
  BracketRight: ']',
  Minus: '-',
  Equal: '=',
};
const OTHER_SCRIPT = /[^\p{scx=Latin}\p{scx=Common}\p{scx=Inherited}]/u;

/** Alt, Shift and other scripts turn a key into another character; then its place on the keyboard counts too. */
export function getKeyNames(event: KeyboardEvent) {
  const { key = '', code = '', shiftKey, altKey } = event;
  const name = KEY_NAMES[key] ?? key.toLowerCase();
  // AltGr makes the character that is meant: the Polish "ż" is no "z". On a Mac, a browser may take Alt for it.
  const isMeant = !altKey && event.getModifierState?.('AltGraph');
  const isDisguised = !isMeant && !/^[a-z]$/.test(name) && (shiftKey || altKey || /[^ -~]/.test(key));
  const nameByPlace =
    PUNCTUATION_CODES[code] ??
    /^(?:Key|Digit)(.)$/.exec(code)?.[1]?.toLowerCase() ??
    (OTHER_SCRIPT.test(key) ? SIGN_CODES[code] : undefined);
  return isDisguised && nameByPlace ? [name, nameByPlace] : [name];
}

const PUNCTUATION_KEY_CODES: Record<string, number | undefined> = {
  Comma: KEY_CODES.COMMA,
  Period: KEY_CODES.PERIOD,
  Quote: KEY_CODES.SINGLE_QUOTE,
  Backslash: KEY_CODES.BACK_SLASH,
  BracketLeft: KEY_CODES.OPEN_BRACKET,
};

const getKeyCodeByPlace = ({ code }: KeyboardEvent) =>
  PUNCTUATION_KEY_CODES[code] ?? /^(?:Key|Digit)(.)$/.exec(code)?.[1]?.charCodeAt(0) ?? 0;

/** WebKit on Linux knows no `keyCode` for letters of other scripts, but editors recognise Ctrl+B by it. */
export const completeKeyCodes = () =>
  window.addEventListener(
    'keydown',
    (event) => event.keyCode || Object.defineProperty(event, 'keyCode', { value: getKeyCodeByPlace(event) }),
    { capture: true },
  );

export function matchesKeys(event: KeyboardEvent, combination: KeyCombination) {
  const parts = combination.split('+');
  const held = { command: event.metaKey, ctrl: event.ctrlKey, alt: event.altKey, shift: event.shiftKey };
  return (
    Object.entries(held).every(([modifier, isHeld]) => parts.includes(modifier) === isHeld) &&
    getKeyNames(event).includes(parts.at(-1) ?? '')
  );
}

export const isUndo = (event: KeyboardEvent) =>
  ['command+z', 'ctrl+z'].some((combination) => matchesKeys(event, combination));

/** `keyCode` of a key that an input method has taken. */
const TAKEN_BY_INPUT_METHOD = 229;

/** Safari ends a conversion before it tells of the key that confirms or cancels it: only `keyCode` then marks the key. */
export const isForInputMethod = ({ isComposing, keyCode }: KeyboardEvent) =>
  isComposing || keyCode === TAKEN_BY_INPUT_METHOD;

/**
 * AltGr, which some characters need, arrives as Control with Alt. It never gives a plain letter or digit. Alt alone makes
 * characters on Apple's keyboards; elsewhere it is for the browser's commands.
 */
export const typesCharacter = ({ key = '', metaKey, ctrlKey, altKey }: KeyboardEvent) =>
  [...key].length === 1 && !metaKey && (ctrlKey ? altKey && !/[a-z\d]/i.test(key) : !altKey || isApple());

const TEXT_FIELDS =
  'input:not(.fake-element-create-input), textarea:not(.InputMethodField), select, [contenteditable]:not([contenteditable="false"])';

/** Sliders and switches keep the focus after a click, but have a use for only a few keys. */
const KEYS_OF_TEXTLESS_FIELDS: Partial<Record<string, RegExp>> = {
  range: /^(Arrow|Page|Home$|End$)/,
  checkbox: /^( |Enter)$/,
};

export function isTyping(event: Event) {
  const field = event.target instanceof Element && event.target.closest(TEXT_FIELDS);
  if (!field) return false;
  const ownKeys = KEYS_OF_TEXTLESS_FIELDS[field.getAttribute('type') ?? ''];
  return !ownKeys || (event instanceof KeyboardEvent && ownKeys.test(event.key));
}

export const isInTextField = (node: EventTarget | null) => node instanceof Element && !!node.closest(TEXT_FIELDS);

/** Whether keys pressed here are for the page as a whole. An input method needs a field for that, too. */
export const isPageItself = (node: EventTarget | null) =>
  node === document.body || (node instanceof Element && node.matches('.InputMethodField'));

export type KeyBinding = {
  /** Combinations, or a test of its own. */
  keys: readonly KeyCombination[] | ((event: KeyboardEvent) => boolean);
  handle: (event: KeyboardEvent) => void;
  when?: (event: KeyboardEvent) => boolean;
  /** The binding holds while the focus is in a text too. */
  whileTyping?: boolean;
};

/** A key press goes to the first binding that matches. Answers the function that unbinds them all. */
export function bindKeys(bindings: readonly KeyBinding[]): () => void {
  function handleKeyDown(event: KeyboardEvent) {
    if (isForInputMethod(event)) return;
    const matches = ({ keys }: KeyBinding) =>
      typeof keys === 'function' ? keys(event) : keys.some((combination) => matchesKeys(event, combination));
    const reachable = isTyping(event) ? bindings.filter(({ whileTyping }) => whileTyping) : bindings;
    reachable.find((binding) => matches(binding) && (binding.when?.(event) ?? true))?.handle(event);
  }

  // The window listens, so that whatever lies nearer to the key can keep it.
  window.addEventListener('keydown', handleKeyDown);
  return () => window.removeEventListener('keydown', handleKeyDown);
}
