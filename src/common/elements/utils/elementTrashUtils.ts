import { BOARD_DEFAULT_TITLE } from '../../boards/boardConstants.ts';
import { COLUMN_DEFAULT_TITLE } from '../../columns/columnConstants.ts';
import { doesEditorJsonHaveText } from '../../documentEditor/richContentQueries.ts';
import { DOCUMENT_DEFAULT_TITLE } from '../../documents/documentConstants.ts';
import { isEmpty } from '../../utils/immutableHelper.ts';
import { getCurrentTime } from '../../utils/timeUtil.ts';
import type { ElementMove } from '../elementActionTypes.ts';
import type { MaybeElement } from '../elementModel.ts';
import { ElementType } from '../elementTypes.ts';
import { buildMove, buildTrashLocation, getBoardIdFromTrashId } from './elementLocationUtils.ts';
import {
  getCaption,
  getElementId,
  getElementType,
  getFile,
  getImage,
  getParentId,
  getShowCaption,
  getTextContent,
  getTitle,
  getUrl,
} from './elementPropertyUtils.ts';
import { isDocument } from './elementTypeUtils.ts';

type ContentTest = (element: MaybeElement) => boolean;

const hasTitleOtherThan = (defaultTitle: string) => (element: MaybeElement) => {
  const title = getTitle(element);
  return !!title && title !== defaultTitle;
};

const documentHasTitle = hasTitleOtherThan(DOCUMENT_DEFAULT_TITLE);
const boardHasContent = hasTitleOtherThan(BOARD_DEFAULT_TITLE);
const columnHasContent = hasTitleOtherThan(COLUMN_DEFAULT_TITLE);

const elementHasCaption: ContentTest = (element) =>
  !!getShowCaption(element) && doesEditorJsonHaveText(getCaption(element));

const cardOrDocumentHasContent: ContentTest = (element) =>
  doesEditorJsonHaveText(getTextContent(element)) ||
  elementHasCaption(element) ||
  (isDocument(element) && documentHasTitle(element));

const imageHasContent: ContentTest = (element) => !isEmpty(getImage(element)) || elementHasCaption(element);
const linkHasContent: ContentTest = (element) => !!getUrl(element);
export const taskHasContent: ContentTest = (element) => doesEditorJsonHaveText(getTextContent(element));
const fileHasContent: ContentTest = (element) => !!getFile(element);

export function elementHasInterestingContentForTrash(element: MaybeElement): boolean {
  switch (getElementType(element)) {
    case ElementType.CARD_TYPE:
    case ElementType.DOCUMENT_TYPE:
      return cardOrDocumentHasContent(element);
    case ElementType.COLUMN_TYPE:
      return columnHasContent(element);
    case ElementType.IMAGE_TYPE:
      return imageHasContent(element);
    case ElementType.LINK_TYPE:
      return linkHasContent(element);
    case ElementType.BOARD_TYPE:
      return boardHasContent(element);
    case ElementType.ALIAS_TYPE:
    case ElementType.TASK_LIST_TYPE:
    case ElementType.TASK_TYPE:
    case ElementType.COMMENT_THREAD_TYPE:
    case ElementType.LINE_TYPE:
    case ElementType.ANNOTATION_TYPE:
      return false;
    default:
      return true;
  }
}

/** Not the opposite of being interesting: a colour swatch is both, and a to-do neither. */
export function canContentBePermanentlyDeleted(element: MaybeElement): boolean {
  switch (getElementType(element)) {
    case ElementType.CARD_TYPE:
    case ElementType.DOCUMENT_TYPE:
      return !cardOrDocumentHasContent(element);
    case ElementType.IMAGE_TYPE:
      return !imageHasContent(element);
    case ElementType.LINK_TYPE:
      return !linkHasContent(element);
    case ElementType.FILE_TYPE:
      return !fileHasContent(element);
    case ElementType.COLOR_SWATCH_TYPE:
    case ElementType.LINE_TYPE:
      return true;
    default:
      return false;
  }
}

/** The move into the trash of the element's parent. A root board has none. */
export function getTrashMoveAction(element: MaybeElement): ElementMove | undefined {
  const id = getElementId(element);
  const parentId = getParentId(element);
  if (!id || !parentId) return undefined;

  const currentBoardId = getBoardIdFromTrashId(parentId);
  return buildMove(id, buildTrashLocation({ currentBoardId, addedDate: getCurrentTime() }), element);
}
