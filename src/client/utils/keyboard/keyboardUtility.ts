import { isPlatformIos, isPlatformMac } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { KEY_CODES } from './keyConstants.ts';

/** A keyboard, mouse or pointer event. */
type Modifiers = { ctrlKey?: boolean; altKey?: boolean; metaKey?: boolean; shiftKey?: boolean } | null | undefined;
type Keyed = { keyCode: number };

export const isApple = () => isPlatformMac(platformSingleton) || isPlatformIos(platformSingleton);

export const isControlKeyCommand = (event: Modifiers) => !!event?.ctrlKey;
export const hasAltModifier = (event: Modifiers) => !!event?.altKey;
export const hasShiftKey = (event: Modifiers) => !!event?.shiftKey;

/** Command on an Apple keyboard, control on every other. */
export const hasCommandModifier = (event: Modifiers) => !!(isApple() ? event?.metaKey : event?.ctrlKey);

export const hasCommandKeyCode = ({ keyCode }: Keyed) =>
  isApple() ? keyCode === KEY_CODES.CMD_LEFT || keyCode === KEY_CODES.CMD_RIGHT : keyCode === KEY_CODES.CTRL;

export const hasRemovalKeyCode = ({ keyCode }: Keyed) =>
  keyCode === KEY_CODES.BACKSPACE || keyCode === KEY_CODES.DELETE;

export const hasArrowKeyCode = ({ keyCode }: Keyed) =>
  keyCode >= KEY_CODES.LEFT_ARROW && keyCode <= KEY_CODES.DOWN_ARROW;
