export const TABLE_DISPLAY_NAME = 'Table';
export const TABLE_DEFAULT_ROW_COUNT = 4;
export const TABLE_DEFAULT_COLUMN_COUNT = 3;
export const TABLE_HEADER_BACKGROUND = '#ebedee';

/** All of a table is laid out, and stored anew with every edit, so it cannot be of any size. */
export const TABLE_MAX_ROW_COUNT = 500;
export const TABLE_MAX_COLUMN_COUNT = 52;
export const TABLE_MIN_ROW_COUNT = 1;

// These sizes are in grid units.
export const TABLE_DEFAULT_COLUMN_WIDTH = 11;
export const TABLE_MIN_COLUMN_WIDTH = 4;
export const TABLE_DEFAULT_ROW_HEIGHT = 4;

export const TABLE_DEFAULT_VERTICAL_ALIGNMENT = 'TOP';

export const TABLE_EDITOR_KEYS = { CELL: 'TABLE-CELL', GRID: 'TABLE-GRID', TITLE: 'TABLE-TITLE' } as const;
export type TableEditorKey = (typeof TABLE_EDITOR_KEYS)[keyof typeof TABLE_EDITOR_KEYS];
