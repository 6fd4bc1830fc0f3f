export const SET_FOCUS_SECTION = 'SET_FOCUS_SECTION';

/** Where on the board the user last worked. */
export type FocusSection = 'CANVAS' | 'INBOX' | 'QUICK_NOTES' | 'TRASH';

export type FocusAction = { type: typeof SET_FOCUS_SECTION; section: FocusSection };
