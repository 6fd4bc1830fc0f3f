export const ELEMENT_CLIPBOARD_SAVE = 'ELEMENT_CLIPBOARD_SAVE';
export const ELEMENT_CLIPBOARD_PASTE = 'ELEMENT_CLIPBOARD_PASTE';
export const ELEMENT_CLIPBOARD_UNDO = 'ELEMENT_CLIPBOARD_UNDO';

/** Where the tabs of this browser, and no other page, read which save is a cut that waits for its paste. */
export const PENDING_CUT_KEY = 'quorvine.pendingCut';
/** Stands there once a paste has moved what was cut. */
export const MOVED_CUT = 'moved';

/** Where the menus of other tabs find what was saved last. Of the clipboard, a browser lets them read only text and markup. */
export const LAST_SAVE_KEY = 'quorvine.lastSave';
/** The storage has little room. */
export const MAX_LAST_SAVE_LENGTH = 100_000;

/** In grid units: how far each further paste lies from the one before. */
export const PASTE_OFFSET_X = 2;
export const PASTE_OFFSET_Y = 2;
