/** The types, and what people call them. What lies in the section `INBOX` of a board is "Unsorted" to them. */
export const ElementType = {
  ALIAS_TYPE: 'ALIAS', // a shortcut to a board
  BOARD_TYPE: 'BOARD', // a board
  COLUMN_TYPE: 'COLUMN', // a column
  CARD_TYPE: 'CARD', // a note
  LINK_TYPE: 'LINK', // a link
  LINE_TYPE: 'LINE', // a line
  IMAGE_TYPE: 'IMAGE', // an image
  FILE_TYPE: 'FILE', // a file
  COMMENT_THREAD_TYPE: 'COMMENT_THREAD', // a comment, with its replies
  TASK_LIST_TYPE: 'TASK_LIST', // a to-do list
  TASK_TYPE: 'TASK', // a to-do
  CLONE_TYPE: 'CLONE', // a synced copy of a note
  SKETCH_TYPE: 'SKETCH', // a sketch, on paper of its own
  ANNOTATION_TYPE: 'ANNOTATION', // a drawing on the board itself
  COLOR_SWATCH_TYPE: 'COLOR_SWATCH', // a color
  DOCUMENT_TYPE: 'DOCUMENT', // a document
  TABLE_TYPE: 'TABLE', // a table
  // These two stand in for records that are not loaded or not understood: never registered, never stored.
  SKELETON_ELEMENT_TYPE: 'SKELETON',
  UNKNOWN_ELEMENT_TYPE: 'UNKNOWN',
} as const;
export type ElementType = (typeof ElementType)[keyof typeof ElementType];
export type StoredElementType = Exclude<ElementType, 'SKELETON' | 'UNKNOWN'>;

/** Which of the two stored rich-text formats a value holds. The tags are only compared, never stored or sent. */
export const EditorType = {
  JsonContent: 'JsonContent',
  RawContent: 'RawContent',
  None: 'None',
} as const;
export type EditorType = (typeof EditorType)[keyof typeof EditorType];
