/** Milliseconds per unit of an id's timestamp. */
export const TIME_DIVISOR = 1000;
export const RADIX = 62;

export const TIMESTAMP_LENGTH = 6;
export const CLIENT_ID_LENGTH = 6;
export const CLIENT_TICK_LENGTH = 2;
export const ELEMENT_ID_LENGTH = TIMESTAMP_LENGTH + CLIENT_ID_LENGTH + CLIENT_TICK_LENGTH;

export const TICK_MAX = RADIX ** CLIENT_TICK_LENGTH;
export const CLIENT_OFFSET_MAX = RADIX ** 4;

export const ELEMENT_ID_REGEX_STR = '([0-9a-zA-Z]{14,15})';
