/*
 * Judges what an element's content is worth once it is deleted, and builds the move that takes it
 * into the trash. The small content tests look at one kind of content each. The broader rules
 * first ask whether the element has words of its own, then leave the decision to the definition
 * registered for its type. Whether a container has children or a thread has comments must come
 * from the caller, since an element alone does not show it.
 */
import { BOARD_DEFAULT_TITLE } from '../../boards/boardConstants.ts';
import { COLUMN_DEFAULT_TITLE } from '../../columns/columnConstants.ts';
import { doesEditorJsonHaveText } from '../../documentEditor/richContentQueries.ts';
import { DOCUMENT_DEFAULT_TITLE } from '../../documents/documentConstants.ts';
import { isEmpty } from '../../utils/immutableHelper.ts';
import { getCurrentTime } from '../../utils/timeUtil.ts';
import type { ElementMove } from '../elementActionTypes.ts';
import { type ContentTest, getShownCaption, readOwnWords } from '../elementContentQueries.ts';
import type { ElementLike, MaybeElement } from '../elementModel.ts';
import { getElementTypeDefinition } from '../elementRegistry.ts';
import { buildMove, buildTrashLocation, getBoardIdFromTrashId } from './elementLocationUtils.ts';
import {
  getElementId,
  getElementType,
  getFile,
  getImage,
  getParentId,
  getTextContent,
  getTitle,
  getUrl,
} from './elementPropertyUtils.ts';
import {
  isAnnotation,
  isBoardLike,
  isColumn,
  isCommentThread,
  isLine,
  isTask,
  isTaskList,
} from './elementTypeUtils.ts';

const hasTitleOtherThan =
  (defaultTitle: string): ContentTest =>
  (element) => {
    const title = getTitle(element);
    // An untouched default title says nothing about the user's work, so it counts like an empty
    // one. The comparison is exact.
    return !!title && title !== defaultTitle;
  };

export const elementHasCaption: ContentTest = (element) => doesEditorJsonHaveText(getShownCaption(element));
export const taskHasContent: ContentTest = (element) => doesEditorJsonHaveText(getTextContent(element));
export const cardOrDocumentHasContent: ContentTest = (element) => taskHasContent(element) || elementHasCaption(element);
export const documentHasTitle = hasTitleOtherThan(DOCUMENT_DEFAULT_TITLE);
export const boardHasContent = hasTitleOtherThan(BOARD_DEFAULT_TITLE);
export const columnHasContent = hasTitleOtherThan(COLUMN_DEFAULT_TITLE);
export const imageHasContent: ContentTest = (element) => !isEmpty(getImage(element)) || elementHasCaption(element);
export const linkHasContent: ContentTest = (element) => !!getUrl(element);
export const fileHasContent: ContentTest = (element) => !!getFile(element);

/**
 * Tasks and lines answer false even when they hold text, because the trash would not show it.
 */
const hasOwnWords: ContentTest = (element) =>
  !isLostInTrash(element) && readOwnWords(element).some(doesEditorJsonHaveText);

/**
 * Own words settle the matter before the type is asked. A type without a definition counts as
 * interesting, so unknown content stays listed.
 */
export const elementHasInterestingContentForTrash = (element: MaybeElement) =>
  hasOwnWords(element) || (getElementTypeDefinition(getElementType(element))?.isWorthRestoring(element) ?? true);

type TrashedContents = { hasChildren: boolean; hasComments: boolean };

/** Whether anybody could want a trashed element back: the trash lists no others. */
export function elementIsInterestingForTrash(element: ElementLike, { hasChildren, hasComments }: TrashedContents) {
  if (isBoardLike(element) || isAnnotation(element)) return true;
  if (isCommentThread(element)) return hasComments;
  // An empty column or task list is not rejected here: it goes on to the content test, where a
  // title of its own can still save it.
  if (hasChildren && (isColumn(element) || isTaskList(element))) return true;
  return elementHasInterestingContentForTrash(element);
}

/** The trash never lists these by themselves, so it is no refuge for what others have put into them. */
export const isLostInTrash = (element: MaybeElement) => isTask(element) || isLine(element);

/**
 * Not the negation of the test above: a type without a definition answers false here and true
 * there, so both defaults lean towards keeping.
 */
export const canContentBePermanentlyDeleted = (element: MaybeElement) =>
  !hasOwnWords(element) && (getElementTypeDefinition(getElementType(element))?.isDeletedForGood(element) ?? false);

/** The move into the trash of the element's parent. A root board has none. */
export function getTrashMoveAction(element: MaybeElement): ElementMove | undefined {
  const id = getElementId(element);
  const parentId = getParentId(element);
  if (!id || !parentId) return undefined;

  // The parent may already be a trash: 'b1-trash' leads back to 'b1', so no trash is built for a
  // trash. An ordinary id stays as it is.
  const currentBoardId = getBoardIdFromTrashId(parentId);
  return buildMove(id, buildTrashLocation({ currentBoardId, addedDate: getCurrentTime() }), element);
}
