import { SECOND } from '#common/utils/timeUtil.ts';
import { getPageWindow } from '../../platform/environment.ts';
import { isTyping } from '../../utils/keyboard/keyBindings.ts';

const TYPING_PAUSE = 2 * SECOND;

let lastKeyTime = -TYPING_PAUSE;

const noteKey = (event: KeyboardEvent) => {
  if (isTyping(event)) lastKeyTime = performance.now();
};

export const watchTyping = () => getPageWindow()?.addEventListener('keydown', noteKey, { capture: true });

/** How long the typing must rest before it counts as interrupted; nothing when nobody types. */
export const getTimeToTypingPause = () => Math.max(0, lastKeyTime + TYPING_PAUSE - performance.now());
