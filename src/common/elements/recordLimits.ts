/** As many characters are read in the time that an empty list or object takes. */
export const BRACKET_WEIGHT = 50;

/**
 * In bytes, but each list and object counts as more: as many characters as in ten books. A record is read and written whole at
 * each edit, while everybody waits.
 */
export const MAX_RECORD_WEIGHT = 16e6;
