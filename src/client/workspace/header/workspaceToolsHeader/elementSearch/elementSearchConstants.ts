export const SEARCH_RESULT_TYPE = { QUICK_NOTES: 'QUICK_NOTES', CURRENT_BOARD: 'CURRENT_BOARD' } as const;

/** Of the search field, before the first result. */
export const INPUT_FOCUS_INDEX = -1;
