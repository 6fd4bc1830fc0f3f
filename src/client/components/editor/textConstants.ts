export const DEFAULT_SAVE_TIMEOUT = 5000;

export const DEFAULT_INDENTATION = '    ';
