import { type RefObject, useEffect } from 'react';
import { PlatformType } from '#common/platform/platformTypes.ts';
import { getPlatformTypeSelector } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { isTyping } from '../../utils/keyboard/keyBindings.ts';

/** In a text, the long press is the way to select and to paste. */
function suppressLongPress(event: Event) {
  if (!event.isTrusted || isTyping(event)) return;
  event.preventDefault();
  event.stopPropagation();
}

/** Android asks for a menu on a long press, which on a board is the start of a drag. */
export function useAndroidPreventContextMenuEvent(ref: RefObject<HTMLElement | null>) {
  const isAndroid = useAppSelector(getPlatformTypeSelector) === PlatformType.android;

  useEffect(() => {
    const element = ref.current;
    if (!element || !isAndroid) return;
    element.addEventListener('contextmenu', suppressLongPress);
    return () => element.removeEventListener('contextmenu', suppressLongPress);
  }, [ref, isAndroid]);
}
