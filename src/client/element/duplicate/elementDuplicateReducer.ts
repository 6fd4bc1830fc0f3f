import { compact } from 'es-toolkit';
import { Map as ImMap, type MapOf } from 'immutable';
import type { ElementAction, ElementMove, ElementUpdate } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_DUPLICATION_COMPLETE,
  ELEMENT_DUPLICATION_PROCESSING,
  ELEMENT_INDIVIDUAL_DUPLICATION,
  ELEMENT_MOVE_MULTI,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { changesSharedContent } from '#common/elements/utils/elementCopyUtils.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import type { DuplicationAction } from './elementDuplicateActions.ts';

/** The id of a copy that is still unchanged, to the id of its source. */
type OriginalIds = ImMap<string, string>;

type DuplicationsState = MapOf<{
  originalIds: OriginalIds;
  /** Whether the contents of a copy are still being made, by its id. */
  loading: ImMap<string, boolean>;
}>;

const initialState: DuplicationsState = ImMap({
  originalIds: ImMap<string, string>(),
  loading: ImMap<string, boolean>(),
});

const handleElementUpdate = (originalIds: OriginalIds, updates: ElementUpdate[]) =>
  originalIds.deleteAll(updates.filter(({ changes }) => changesSharedContent(changes)).map(({ id }) => id));

function handleElementMove(originalIds: OriginalIds, moves: ElementMove[]) {
  const trashedIds = new Set(moves.filter(({ location }) => isLocationInTrash(location)).map(({ id }) => id));
  return trashedIds.size > 0 ? originalIds.filterNot((originalId) => trashedIds.has(originalId)) : originalIds;
}

const handleConvertToClone = (originalIds: OriginalIds, cloneId: string, originalElementId: string) =>
  originalIds.delete(cloneId).map((originalId) => (originalId === cloneId ? originalElementId : originalId));

export function elementDuplicateReducer(
  state = initialState,
  action: DuplicationAction | ElementAction,
): DuplicationsState {
  switch (action.type) {
    case ELEMENT_INDIVIDUAL_DUPLICATION:
      return state.update('originalIds', (ids) => ids.set(action.duplicateElementId, action.originalElementId));
    case ELEMENT_DUPLICATION_PROCESSING:
    case ELEMENT_DUPLICATION_COMPLETE:
      return state.update('loading', (loading) =>
        loading.merge(compact(action.elementIds).map((id) => [id, action.loading] as const)),
      );
    case ELEMENT_UPDATE:
      return state.update('originalIds', (ids) => handleElementUpdate(ids, action.updates));
    case ELEMENT_MOVE_MULTI:
      return state.update('originalIds', (ids) => handleElementMove(ids, action.moves));
    case ELEMENT_CONVERT_TO_CLONE:
      return state.update('originalIds', (ids) => handleConvertToClone(ids, action.id, action.originalElementId));
    default:
      return state;
  }
}
