import type { RefObject } from 'react';
import { HYBRID_APP_FAKE_CONTEXT_MENU_EVENT_DETAIL } from '../../hybridApp/hybridAppConstants.ts';
import { type TapGesture, useTapGestureRecognizer } from './useTapGestureRecognizer.ts';

const SECONDARY_BUTTON = 2;

/** A tap of two fingers stands for the right button. */
export function useContextMenuGestureRecognizer(ref: RefObject<HTMLElement | null>, eventType = 'contextmenu') {
  const sendMenuEvent = ({ location, target }: TapGesture) =>
    target.dispatchEvent(
      new MouseEvent(eventType, {
        bubbles: true,
        button: SECONDARY_BUTTON,
        clientX: location.x,
        clientY: location.y,
        detail: HYBRID_APP_FAKE_CONTEXT_MENU_EVENT_DETAIL,
      }),
    );

  useTapGestureRecognizer(ref, sendMenuEvent, { maxTouchDuration: 300 });
}
