/**
 * Names the to-do list for display and holds keys of its content fields.
 */
export const TASK_LIST_DISPLAY_NAME = 'To-do list';

// These are content keys.
export const SHOW_TITLE_PROPERTY = 'showTitle';
export const TITLE_SUGGESTION_ACK_PROPERTY = 'titleSuggestionAck';
export const DELETE_TASKS_SUGGESTION_DISMISSED_PROPERTY = 'deleteTasksDismissed';
