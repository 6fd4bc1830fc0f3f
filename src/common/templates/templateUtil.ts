import type { ElementId, MaybeElement } from '../elements/elementModel.ts';
import { getContentField } from '../elements/utils/elementPropertyUtils.ts';

/** The empty twin of an example board or of a public template's parent. */
export const getElementTemplateLink = (board: MaybeElement) => getContentField<ElementId>(board, 'templateLink');

/** The twin with example content of an empty board or of a public template's parent. */
export const getElementTemplateExampleLink = (board: MaybeElement) =>
  getContentField<ElementId>(board, 'templateExampleLink');

export const isTemplateCollectionBoard = (board: MaybeElement) => Boolean(getContentField(board, 'templateCollection'));
export const isTemplateBoard = (board: MaybeElement) => Boolean(getContentField(board, 'isTemplate'));

/** Whether the board was made by a user, and is not part of a public template. */
export const isTemplateCustomBoard = (board: MaybeElement) =>
  isTemplateBoard(board) && !getContentField(board, 'isPublicTemplateChild');

const isTemplateExampleBoard = (board: MaybeElement) => Boolean(getElementTemplateLink(board));
const isTemplateEmptyBoard = (board: MaybeElement) => Boolean(getElementTemplateExampleLink(board));
export const isTemplatePublicParentBoard = (board: MaybeElement) => Boolean(getContentField(board, 'isPublicTemplate'));

export function getTemplateStatusText(board: MaybeElement) {
  if (isTemplatePublicParentBoard(board)) return 'Public Template';
  if (isTemplateExampleBoard(board)) return 'Template (example)';
  return isTemplateEmptyBoard(board) ? 'Template (empty)' : 'Template';
}
