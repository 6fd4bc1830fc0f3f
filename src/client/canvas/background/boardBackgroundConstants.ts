/** Where the choice of a colour starts when the page shows none. */
export const DEFAULT_BOARD_BACKGROUND_COLOR = '#f0f1f2';
