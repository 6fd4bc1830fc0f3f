/**
 * Recognises the secondary mouse button; an event without `button` gives false.
 */
export const isRightClick = (event: { button?: number }) => event.button === 2;
