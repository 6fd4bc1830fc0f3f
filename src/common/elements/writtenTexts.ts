import { isString } from 'es-toolkit';
import type { AppAction } from '../actions/actionTypes.ts';
import { flattenBatch } from '../actions/batchActions.ts';
import { isAction } from '../actionUtils.ts';
import type { CommentChangeAction } from '../comments/commentActions.ts';
import { COMMENTS_ADD, COMMENTS_UPDATE } from '../comments/commentConstants.ts';
import { convertSimpleStringToTiptapContent } from '../documentEditor/conversion/convertSimpleString.ts';
import { doesEditorJsonHaveText } from '../documentEditor/richContentQueries.ts';
import { getRawTextFromCellContentString } from '../table/tableCellContentStringUtils.ts';
import type { TableEdit } from '../table/tableTypes.ts';
import { getKeysWith } from './contentFields.ts';
import { getWritings, type Writing } from './elementActionKinds.ts';
import { RICH_TEXT_KEYS } from './elementConstants.ts';
import type { ElementContent, ElementId } from './elementModel.ts';

export type StoredText = NonNullable<ElementContent['textContent']>;

/**
 * `id` is the element that holds the text, for a comment its thread. `place` tells the texts of one element apart: a
 * field, a cell or a comment.
 */
type WrittenText = { id: ElementId; place: string; text: StoredText };

const getContentTexts = (id: ElementId, content?: ElementContent | null): WrittenText[] =>
  RICH_TEXT_KEYS.flatMap((place) => {
    const text = content?.[place];
    return text ? { id, place, text } : [];
  });

/** What was typed into a table's cells, as one text. A cell that was only moved or coloured does not count. */
function getCellsText(id: ElementId, { tableBase, tableEdit }: Partial<TableEdit>): WrittenText[] {
  if (!tableEdit) return [];
  const before = new Set(tableBase?.cells.map(({ cell }) => cell.value));
  const typed = tableEdit.cells.filter(({ cell: { value } }) => isString(value) && value && !before.has(value));
  const place = typed.map(({ row, col }) => [tableEdit.lineIds.row[row], tableEdit.lineIds.col[col]].join()).join(' ');
  const texts = typed.map(({ cell }) => getRawTextFromCellContentString(cell.value)).filter(Boolean);
  return [{ id, place, text: convertSimpleStringToTiptapContent(texts.join('\n')) }];
}

const PLAIN_TEXT_KEYS = getKeysWith('holds', 'WORDS');

function getUpdateTexts({ id, changes, ...edit }: Writing): WrittenText[] {
  const plainTexts = PLAIN_TEXT_KEYS.flatMap((place) => {
    // The changes may be null, and a title anything: the service reads here what has been sent.
    const text = changes?.[place];
    return isString(text) ? { id, place, text: convertSimpleStringToTiptapContent(text) } : [];
  });
  return [...getContentTexts(id, changes), ...plainTexts, ...getCellsText(id, edit)];
}

function getMemberTexts(action: AppAction): WrittenText[] {
  if (isAction<CommentChangeAction>(action, COMMENTS_ADD, COMMENTS_UPDATE) && 'text' in action)
    return [{ id: action.threadId, place: action._id, text: action.text as StoredText }];
  return getWritings(action).flatMap(getUpdateTexts);
}

/** The texts that an edit writes: into notes, captions, titles, labels, cells and comments. An emptied one does not count. */
export const getWrittenTexts = (action: AppAction): WrittenText[] =>
  flattenBatch(action)
    .flatMap(getMemberTexts)
    .filter(({ text }) => doesEditorJsonHaveText(text));
