/** How long a drag rests on a board before that opens. */
export const FIRST_HOVER_DELAY = 700;
/** Whoever has opened one board in a drag is on the way somewhere. */
export const FURTHER_HOVER_DELAY = 400;
