export const FILE_DISPLAY_NAME = 'File';
