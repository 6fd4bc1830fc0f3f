export const HYBRID_APP_CHANGE_THEME = 'HYBRID_APP_CHANGE_THEME';

/** The `detail` of the context menu events that the application makes itself. */
export const HYBRID_APP_FAKE_CONTEXT_MENU_EVENT_DETAIL = 999;

/** Sent to the document, with the action that the user prefers as its `detail`. */
export const PENCIL_DOUBLE_TAP = 'pencildbltap';
