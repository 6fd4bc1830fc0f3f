import type { MaybeElement } from '../elementModel.ts';
import { ElementType } from '../elementTypes.ts';
import { getElementType } from './elementPropertyUtils.ts';

/** Makes a test that takes an element or a bare type text. */
const isOfType =
  (...types: (ElementType | undefined)[]) =>
  (element: MaybeElement | string) =>
    types.includes(getElementType(element));

export const isAlias = isOfType(ElementType.ALIAS_TYPE);
export const isBoard = isOfType(ElementType.BOARD_TYPE);
export const isColumn = isOfType(ElementType.COLUMN_TYPE);
export const isCard = isOfType(ElementType.CARD_TYPE);
export const isLink = isOfType(ElementType.LINK_TYPE);
export const isLine = isOfType(ElementType.LINE_TYPE);
export const isImage = isOfType(ElementType.IMAGE_TYPE);
export const isFile = isOfType(ElementType.FILE_TYPE);
export const isCommentThread = isOfType(ElementType.COMMENT_THREAD_TYPE);
export const isTaskList = isOfType(ElementType.TASK_LIST_TYPE);
export const isTask = isOfType(ElementType.TASK_TYPE);
export const isClone = isOfType(ElementType.CLONE_TYPE);
export const isSketch = isOfType(ElementType.SKETCH_TYPE);
export const isAnnotation = isOfType(ElementType.ANNOTATION_TYPE);
export const isColorSwatch = isOfType(ElementType.COLOR_SWATCH_TYPE);
export const isDocument = isOfType(ElementType.DOCUMENT_TYPE);
export const isTable = isOfType(ElementType.TABLE_TYPE);
export const isSkeleton = isOfType(ElementType.SKELETON_ELEMENT_TYPE);

export const isBoardLike = isOfType(ElementType.BOARD_TYPE, ElementType.ALIAS_TYPE);

/** Whether the element grows and shrinks with the elements that it lists. */
export const isListContainer = isOfType(ElementType.COLUMN_TYPE, ElementType.TASK_LIST_TYPE, ElementType.TASK_TYPE);

/** Whether the element graph follows the children of this type. */
export const isContainerType = isOfType(
  ElementType.BOARD_TYPE,
  ElementType.ALIAS_TYPE,
  ElementType.COLUMN_TYPE,
  ElementType.TASK_LIST_TYPE,
  ElementType.TASK_TYPE,
);

/** What the count of a board's content includes: not what only arranges or remarks on it, and a to-do list once. */
const IS_CONTENT: Record<ElementType, boolean> = {
  [ElementType.CARD_TYPE]: true,
  [ElementType.DOCUMENT_TYPE]: true,
  [ElementType.LINK_TYPE]: true,
  [ElementType.IMAGE_TYPE]: true,
  [ElementType.FILE_TYPE]: true,
  [ElementType.TASK_LIST_TYPE]: true,
  [ElementType.CLONE_TYPE]: true,
  [ElementType.SKETCH_TYPE]: true,
  [ElementType.COLOR_SWATCH_TYPE]: true,
  [ElementType.TABLE_TYPE]: true,
  [ElementType.BOARD_TYPE]: false,
  [ElementType.ALIAS_TYPE]: false,
  [ElementType.COLUMN_TYPE]: false,
  [ElementType.TASK_TYPE]: false,
  [ElementType.LINE_TYPE]: false,
  [ElementType.COMMENT_THREAD_TYPE]: false,
  [ElementType.ANNOTATION_TYPE]: false,
  [ElementType.SKELETON_ELEMENT_TYPE]: false,
  [ElementType.UNKNOWN_ELEMENT_TYPE]: false,
};
export const isContentElement = isOfType(...Object.values(ElementType).filter((type) => IS_CONTENT[type]));
