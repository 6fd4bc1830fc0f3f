import type { AppAction } from '../actions/actionTypes.ts';
import { flattenBatch } from '../actions/batchActions.ts';
import { isAction } from '../actionUtils.ts';
import type { CommentChangeAction } from '../comments/commentActions.ts';
import { COMMENTS_ADD, COMMENTS_UPDATE } from '../comments/commentConstants.ts';
import { doesEditorJsonHaveText } from '../documentEditor/richContentQueries.ts';
import type { ElementCreateAction, ElementMoveAndUpdateAction, ElementUpdateAction } from './elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_MOVE_AND_UPDATE, ELEMENT_UPDATE } from './elementConstants.ts';
import type { ElementContent, ElementId } from './elementModel.ts';

export type StoredText = NonNullable<ElementContent['textContent']>;

/** `id` is the element that holds the text, for a comment its thread. */
type WrittenText = { id: ElementId; text: StoredText };

const getContentTexts = (id: ElementId, { textContent, caption }: ElementContent = {}) =>
  [textContent, caption].flatMap((text) => (text ? { id, text } : []));

function getMemberTexts(action: AppAction): WrittenText[] {
  if (isAction<ElementCreateAction>(action, ELEMENT_CREATE)) return getContentTexts(action.id, action.content);
  if (isAction<ElementUpdateAction>(action, ELEMENT_UPDATE))
    return action.updates.flatMap(({ id, changes }) => getContentTexts(id, changes));
  if (isAction<ElementMoveAndUpdateAction>(action, ELEMENT_MOVE_AND_UPDATE))
    return getContentTexts(action.id, action.changes);
  if (isAction<CommentChangeAction>(action, COMMENTS_ADD, COMMENTS_UPDATE) && 'text' in action)
    return [{ id: action.threadId, text: action.text as StoredText }];
  return [];
}

/** The texts that an edit writes into notes, captions and comments. An emptied one does not count. */
export const getWrittenTexts = (action: AppAction): WrittenText[] =>
  flattenBatch(action)
    .flatMap(getMemberTexts)
    .filter(({ text }) => doesEditorJsonHaveText(text));
