import { type FocusEvent, type KeyboardEvent, useRef } from 'react';
import { classNames } from '../../utils/classNames.ts';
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

type TypingCatcherProps = {
  onBlur?: (event: FocusEvent) => void;
  /** Told when an input method begins a text, which would be cut off if the focus went on, and when it is done. */
  onCompose?: (isComposing: boolean) => void;
  /** The text would be on screen by now, had it not been for the input method. */
  isShown?: boolean;
};

/** A real field, so that pasting and composed characters work, and no key is taken for a shortcut. */
export function TypingCatcher({ onBlur, onCompose, isShown }: TypingCatcherProps) {
  const passedOn = useRef('');

  function passOn({ value }: HTMLTextAreaElement) {
    passOnChange(passedOn.current, value);
    passedOn.current = value;
  }

  /** Moves and deletions are meant for the text that the editor will show. Tab would take the focus away. */
  function catchKey(event: KeyboardEvent<HTMLTextAreaElement>) {
    if (isForInputMethod(event.nativeEvent) || !typingBufferSingleton.addKey(event)) return;
    event.preventDefault();
    event.currentTarget.value = '';
    passedOn.current = '';
  }

  return (
    <textarea
      className={classNames('TypingCatcher', { shown: isShown })}
      aria-label="Text"
      ref={focusCatcher}
      onBlur={onBlur}
      onKeyDown={catchKey}
      onInput={({ currentTarget }) => passOn(currentTarget)}
      onCompositionStart={() => onCompose?.(true)}
      onCompositionEnd={({ currentTarget }) => {
        // Firefox tells of the input only afterwards.
        passOn(currentTarget);
        onCompose?.(false);
      }}
    />
  );
}
