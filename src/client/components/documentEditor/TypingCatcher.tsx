import { type FocusEvent, type KeyboardEvent, useRef } from 'react';
import { isForInputMethod } from '../../utils/keyboard/keyBindings.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import './TypingCatcher.scss';

const focusCatcher = (field: HTMLTextAreaElement | null) => field?.focus({ preventScroll: true });

/** Input methods and screen keyboards take back some of what they have written, and write on from there. */
function passOnChange(before: string, after: string) {
  const [old, fresh] = [[...before], [...after]];
  const changedAt = old.findIndex((character, index) => character !== fresh[index]);
  const keptCount = changedAt < 0 ? old.length : changedAt;
  typingBufferSingleton.addChar('\b'.repeat(old.length - keptCount) + fresh.slice(keptCount).join(''));
}

/** A real field, so that pasting and composed characters work, and no key is taken for a shortcut. */
export function TypingCatcher({ onBlur }: { onBlur?: (event: FocusEvent) => void }) {
  const passedOn = useRef('');

  /** Moves and deletions are meant for the text that the editor will show. Tab would take the focus away. */
  function catchKey(event: KeyboardEvent<HTMLTextAreaElement>) {
    if (isForInputMethod(event.nativeEvent) || !typingBufferSingleton.addKey(event)) return;
    event.preventDefault();
    event.currentTarget.value = '';
    passedOn.current = '';
  }

  return (
    <textarea
      className="TypingCatcher"
      aria-label="Text"
      ref={focusCatcher}
      onBlur={onBlur}
      onKeyDown={catchKey}
      onInput={({ currentTarget }) => {
        passOnChange(passedOn.current, currentTarget.value);
        passedOn.current = currentTarget.value;
      }}
    />
  );
}
