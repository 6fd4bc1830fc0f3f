/** An update of one of these content keys is worth telling other people about. */
export const MEANINGFUL_CHANGE_KEYS: readonly string[] = [
  'textContent',
  'title',
  'caption',
  'url',
  'image',
  'file',
  'tableContent',
  'linkTo',
];

/** In list places. */
export const INBOX_MOVE_THRESHOLD = 1;
/** In square grid units. */
export const MOVE_DISTANCE_SQUARED_THRESHOLD = 100;
