/** How long a drag rests on a board before that opens. */
export const FIRST_HOVER_DELAY = 700;
/** A further board opens sooner: whoever has opened one in a drag is on the way somewhere. */
export const FURTHER_HOVER_DELAY = 400;
