import type { Set as ImSet } from 'immutable';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import type {
  ElementCreateAction,
  ElementDeleteAction,
  ElementDiffUpdateAction,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { hasVersionableProperties } from '#common/elements/utils/elementVersionUtils.ts';

/**
 * The elements that were made or whose text was changed in another window, maybe of the same user. Their records name only
 * the last one who touched them.
 */
export type WrittenElsewhere = ImSet<string>;

export function writtenElsewhereReducer(state: WrittenElsewhere, action: AppAction): WrittenElsewhere {
  if (isAction<ElementDeleteAction>(action, ELEMENT_DELETE)) return state.delete(action.id);
  if (action.remote && isAction<ElementDiffUpdateAction>(action, ELEMENT_DIFF_UPDATE)) return state.add(action.id);
  // Those without a user are copies that the service has made.
  if (action.remote && action.user && isAction<ElementCreateAction>(action, ELEMENT_CREATE))
    return state.add(action.id);
  if (!action.remote || !isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)) return state;
  return action.updates.reduce(
    (ids, { id, changes }) => (hasVersionableProperties(changes) ? ids.add(id) : ids),
    state,
  );
}
