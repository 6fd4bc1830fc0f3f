export const TABLE_DISPLAY_NAME = 'Table';
export const TABLE_DEFAULT_ROW_COUNT = 4;
export const TABLE_DEFAULT_COLUMN_COUNT = 3;
export const TABLE_HEADER_BACKGROUND = '#ebedee';
