export const ElementType = {
  ALIAS_TYPE: 'ALIAS',
  BOARD_TYPE: 'BOARD',
  COLUMN_TYPE: 'COLUMN',
  CARD_TYPE: 'CARD',
  LINK_TYPE: 'LINK',
  LINE_TYPE: 'LINE',
  IMAGE_TYPE: 'IMAGE',
  FILE_TYPE: 'FILE',
  COMMENT_THREAD_TYPE: 'COMMENT_THREAD',
  TASK_LIST_TYPE: 'TASK_LIST',
  TASK_TYPE: 'TASK',
  CLONE_TYPE: 'CLONE',
  SKETCH_TYPE: 'SKETCH',
  ANNOTATION_TYPE: 'ANNOTATION',
  COLOR_SWATCH_TYPE: 'COLOR_SWATCH',
  DOCUMENT_TYPE: 'DOCUMENT',
  TABLE_TYPE: 'TABLE',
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
