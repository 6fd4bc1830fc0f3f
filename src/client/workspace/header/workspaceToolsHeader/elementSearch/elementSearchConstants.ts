export const SEARCH_RESULT_TYPE = { QUICK_NOTES: 'QUICK_NOTES', CURRENT_BOARD: 'CURRENT_BOARD' } as const;

/** The index of the search field, which stands before the first result. */
export const INPUT_FOCUS_INDEX = -1;
