import { pick } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { type TextBases, withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import type { ElementChanges, ElementUpdate, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { mapElementUpdates } from '../../element/actions/mapElementUpdates.ts';

const getUpdates = (action: AppAction) => (isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) ? action.updates : []);

function applyOwnEdit(texts: ElementChanges, { changes = {}, textBases = {} }: ElementUpdate): ElementChanges {
  const keys = Object.keys(textBases).filter((key) => key in texts) as (keyof TextBases)[];
  return { ...texts, ...withMergedTexts(pick(changes, keys), pick(textBases, keys), (key) => texts[key]) };
}

/** Somebody else's texts with this user's unanswered edits in them, as the service is about to merge them. */
export function withUnansweredTexts(action: AppAction, unanswered: readonly AppAction[]) {
  const own = unanswered
    .flatMap(flattenBatch)
    .flatMap(getUpdates)
    .filter(({ textBases }) => textBases);
  if (own.length === 0) return action;
  return mapElementUpdates(action, (update) => ({
    ...update,
    changes: own.filter(({ id }) => id === update.id).reduce(applyOwnEdit, update.changes),
  }));
}
