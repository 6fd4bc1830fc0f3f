import { pick } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { type TextBases, withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import type { ElementChanges, ElementUpdate, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { mapElementUpdates } from '../../element/actions/mapElementUpdates.ts';

const getUpdates = (action: AppAction) => (isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) ? action.updates : []);

function applyOwnEdit(
  texts: ElementChanges,
  { changes = {}, textBases = {}, expected }: ElementUpdate,
): ElementChanges {
  const mergedKeys = Object.keys(textBases) as (keyof TextBases)[];
  // Somebody else's title came first, so the own one will replace it.
  const keys = [...mergedKeys, 'title' as const].filter((key) => key in texts && key in changes);
  const merged = withMergedTexts(pick(changes, keys), textBases, (key) => texts[key], { isReplay: !!expected });
  return { ...texts, ...merged };
}

/** Somebody else's texts with this user's unanswered edits in them, as the service is about to merge them. */
export function withUnansweredTexts(action: AppAction, unanswered: readonly AppAction[]) {
  const own = unanswered.flatMap(flattenBatch).flatMap(getUpdates);
  if (own.length === 0) return action;
  return mapElementUpdates(action, (update) => ({
    ...update,
    changes: own.filter(({ id }) => id === update.id).reduce(applyOwnEdit, update.changes),
  }));
}
