import type { SyntheticEvent } from 'react';

type MarkableEvent = SyntheticEvent & { handled?: boolean };

/** Tells the handlers further up to leave the event alone, without hiding it from them. */
export function markEventAsHandled(event: MarkableEvent) {
  event.handled = true;
}

export const isEventHandled = (event: MarkableEvent) => event.handled === true;
