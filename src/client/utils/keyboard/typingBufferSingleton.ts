import { isApple } from './keyboardUtility.ts';

/** A character without modifiers is one that was written, however it was typed. */
export type PressedKey = Pick<KeyboardEvent, 'key'> &
  Partial<Pick<KeyboardEvent, 'shiftKey' | 'ctrlKey' | 'altKey' | 'metaKey'>>;

const KEYS_OF_CHARACTERS: Record<string, string | undefined> = { '\n': 'Enter', '\t': 'Tab', '\b': 'Backspace' };

export const toPressedKeys = (text: string): PressedKey[] =>
  [...text].map((character) => ({ key: KEYS_OF_CHARACTERS[character] ?? character }));

/** For a key from the buffer. */
export const isCharacter = ({ key, ctrlKey, metaKey }: PressedKey) => [...key].length === 1 && !ctrlKey && !metaKey;

const EDITING_KEYS = /^(Enter|Tab|Backspace|Delete|Home|End|Arrow\w+)$/;
/** Letters that mark all, style what is written next, or take back, when the command key is held. */
const COMMANDED_KEYS = /^[abiuyz]$/i;

/** Elsewhere than on an Apple keyboard, Alt with an arrow leads to another page. */
const isEditingKey = ({ key, ctrlKey, altKey, metaKey }: PressedKey) =>
  (!altKey || isApple()) && (EDITING_KEYS.test(key) || ((ctrlKey || metaKey) && COMMANDED_KEYS.test(key)));

/** What the keys come to in a field that was empty before. */
function toText(typed: PressedKey[]) {
  let [before, after]: string[][] = [[], []];
  const lineStart = () => before.lastIndexOf('\n') + 1;
  const lineEnd = () => (after.includes('\n') ? after.indexOf('\n') : after.length);
  const moveCaret = (by: number) => {
    const all = [...before, ...after];
    const caret = Math.max(0, before.length + by);
    [before, after] = [all.slice(0, caret), all.slice(caret)];
  };

  for (const pressed of typed) {
    const { key, ctrlKey, shiftKey } = pressed;
    if (isCharacter(pressed)) before.push(key);
    else if (key === 'Tab' && !shiftKey) before.push('\t');
    else if (key === 'Enter') before.push('\n');
    else if (key === 'Backspace') before.pop();
    else if (key === 'Delete') after.shift();
    else if (key === 'Home') moveCaret(ctrlKey ? -before.length : lineStart() - before.length);
    else if (key === 'End') moveCaret(ctrlKey ? after.length : lineEnd());
    else if (key === 'ArrowLeft') moveCaret(-1);
    else if (key === 'ArrowRight') moveCaret(1);
  }
  return [...before, ...after].join('');
}

export function createTypingBuffer() {
  let typed: PressedKey[] = [];
  let replayCount = 0;

  function takeKeys() {
    const taken = typed;
    typed = [];
    return taken;
  }

  return {
    addChar(characters: string | null | undefined) {
      typed.push(...toPressedKeys(characters ?? ''));
    },
    addKeys(keys: readonly PressedKey[]) {
      typed.push(...keys);
    },
    takeKeys,
    /** Answers whether the key is one that an editor has a use for. */
    addKey(pressed: PressedKey) {
      if (!isEditingKey(pressed)) return false;
      const { key, shiftKey, ctrlKey, altKey, metaKey } = pressed;
      typed.push({ key, shiftKey, ctrlKey, altKey, metaKey });
      return true;
    },
    hasChars: () => typed.length > 0,
    /** The keys as text, with a line feed for each Enter. */
    getChars: () => toText(typed),
    /** What is left when editing ends. If one of the keys has ended it, the others belong to what is edited next. */
    takeLeftover() {
      if (replayCount > 0) return '';
      return toText(takeKeys());
    },
    /** Has the keys pressed again for as long as `mayGoOn`. */
    async replay(press: (pressed: PressedKey) => void, mayGoOn: () => boolean) {
      replayCount++;
      try {
        // A key may start another edit in a microtask, and its view is drawn in the next. No event comes in between.
        for (await null; typed.length > 0 && mayGoOn(); await null, await null) {
          press(typed.splice(0, 1)[0]);
        }
      } finally {
        replayCount--;
      }
    },
    clear: () => void takeKeys(),
  };
}

/**
 * The keys that are pressed between the start of editing and the moment at which the editor has the focus. It then
 * presses them again, one by one, for as long as it has the focus: a key may lead on to another editor.
 */
export const typingBufferSingleton = createTypingBuffer();
