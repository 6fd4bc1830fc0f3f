import type { ElementId, MaybeElement } from '../elements/elementModel.ts';
import { getContentField } from '../elements/utils/elementPropertyUtils.ts';

/** On an example board and on a public template's parent: the empty twin. */
export const getElementTemplateLink = (board: MaybeElement) => getContentField<ElementId>(board, 'templateLink');

/** On an empty board and on a public template's parent: the twin with example content. */
export const getElementTemplateExampleLink = (board: MaybeElement) =>
  getContentField<ElementId>(board, 'templateExampleLink');

export const isTemplateCollectionBoard = (board: MaybeElement) => Boolean(getContentField(board, 'templateCollection'));
export const isTemplateBoard = (board: MaybeElement) => Boolean(getContentField(board, 'isTemplate'));

/** Made by a user, and not part of a public template. */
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
