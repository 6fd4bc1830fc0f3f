import { type RefObject, useEffect, useState } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { getPageWindow } from '../../platform/environment.ts';
import { isInTextField, isTyping, typesCharacter } from './keyBindings.ts';

/** Within a sentence, people mostly stop for less. */
const PAUSE = 2 * SECOND;
const LOOK_INTERVAL = 100;

let lastKeyTime = -PAUSE;

/** Counts a key that was meant for a text, though it went elsewhere. */
export const noteWriting = () => {
  lastKeyTime = performance.now();
};

function noteKey(event: KeyboardEvent) {
  // Whoever presses a command, such as the one that pastes, waits for its answer.
  const isCommand = event.key === 'Escape' || ((event.ctrlKey || event.metaKey) && !typesCharacter(event));
  if (isTyping(event) && !isCommand) noteWriting();
}

getPageWindow()?.addEventListener('keydown', noteKey, { capture: true });

/** Whether the next key may still be meant for a text, even for one that has just been left. */
export const isMidSentence = () => performance.now() - lastKeyTime < PAUSE;

function look(own?: Element | null) {
  const { activeElement } = document;
  if (!isInTextField(activeElement) || own?.contains(activeElement)) return undefined;
  return isMidSentence() ? 'typing' : 'pausing';
}

/**
 * Whether somebody writes, for what opens by itself: it stays out of sight while they type, and leaves them the keys.
 * `ownRef` is its frame, whose own fields do not count.
 */
export function useWriting(isNeeded = true, ownRef?: RefObject<Element | null>) {
  const [writing, setWriting] = useState(() => (isNeeded ? look() : undefined));

  useEffect(() => {
    if (!isNeeded) return;
    const update = () => setWriting(look(ownRef?.current));
    document.addEventListener('focusin', update);
    document.addEventListener('keydown', update, { capture: true });
    // No event tells of a text that loses the focus because it is taken off the page.
    const timer = setInterval(update, LOOK_INTERVAL);
    return () => {
      document.removeEventListener('focusin', update);
      document.removeEventListener('keydown', update, { capture: true });
      clearInterval(timer);
    };
  }, [isNeeded, ownRef]);

  return writing;
}
