import { invert } from 'es-toolkit';

/** Keys that write nothing stand in the buffer as characters that cannot be typed. */
const KEY_CHARACTERS: Record<string, string> = {
  Enter: '\n',
  'Shift-Enter': '\v',
  Tab: '\t',
  'Shift-Tab': '\x0e',
  Backspace: '\b',
  Delete: '\x7f',
  Home: '\x01',
  End: '\x05',
  ArrowLeft: '\x1c',
  ArrowRight: '\x1d',
  ArrowUp: '\x1e',
  ArrowDown: '\x1f',
};

const KEY_NAMES: Record<string, string | undefined> = invert(KEY_CHARACTERS);

type PressedKey = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'ctrlKey' | 'altKey' | 'metaKey'>;

const getKeyCharacter = ({ key, shiftKey, ctrlKey, altKey, metaKey }: PressedKey) =>
  ctrlKey || altKey || metaKey ? undefined : KEY_CHARACTERS[shiftKey ? `Shift-${key}` : key];

/** The key that a character from the buffer stands for, if it is no text. */
export function getTypedKey(character: string) {
  const name = KEY_NAMES[character];
  return name === undefined ? undefined : { key: name.replace('Shift-', ''), shiftKey: name.startsWith('Shift-') };
}

/** What the keys come to in a field that was empty before. */
function toText(typed: string) {
  let [before, after]: string[][] = [[], []];
  const lineStart = () => before.lastIndexOf('\n') + 1;
  const lineEnd = () => (after.includes('\n') ? after.indexOf('\n') : after.length);
  const moveCaret = (by: number) => {
    const all = [...before, ...after];
    const caret = Math.max(0, before.length + by);
    [before, after] = [all.slice(0, caret), all.slice(caret)];
  };

  for (const character of typed) {
    const key = getTypedKey(character)?.key;
    if (!key || character === '\t') before.push(character);
    else if (key === 'Enter') before.push('\n');
    else if (key === 'Backspace') before.pop();
    else if (key === 'Delete') after.shift();
    else if (key === 'Home') moveCaret(lineStart() - before.length);
    else if (key === 'End') moveCaret(lineEnd());
    else if (key === 'ArrowLeft') moveCaret(-1);
    else if (key === 'ArrowRight') moveCaret(1);
  }
  return [...before, ...after].join('');
}

let typingBuffer = '';
let replayCount = 0;

/**
 * What is typed between the start of editing and the moment at which the editor has the focus, key by key. Who gets the
 * focus presses them again, one after the other, for as long as he keeps it: a key may lead on to another editor.
 */
export const typingBufferSingleton = {
  addChar(characters: string | null | undefined) {
    typingBuffer += characters ?? '';
  },
  /** Answers whether the key is one that an editor has a use for. */
  addKey(pressed: PressedKey) {
    const character = getKeyCharacter(pressed);
    typingBuffer += character ?? '';
    return !!character;
  },
  hasChars: () => typingBuffer !== '',
  /** As text, with a line feed for each Enter. */
  getChars: () => toText(typingBuffer),
  /** For when editing ends. If one of these very keys has ended it, the others belong to what is edited next. */
  takeLeftover() {
    if (replayCount > 0) return '';
    const text = toText(typingBuffer);
    typingBuffer = '';
    return text;
  },
  /** Has the keys pressed again for as long as `mayGoOn`. */
  async replay(press: (character: string) => void, mayGoOn: () => boolean) {
    replayCount++;
    try {
      // A key may start another edit in a microtask, and its view is drawn in the next. No event comes in between.
      for (await null; typingBuffer && mayGoOn(); await null, await null) {
        const [character] = typingBuffer;
        typingBuffer = typingBuffer.slice(character.length);
        press(character);
      }
    } finally {
      replayCount--;
    }
  },
  clear() {
    typingBuffer = '';
  },
};
