import { Map } from 'immutable';
import type { ElementAction, ElementMove } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DELETE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { combineSlices } from '../../store/combineSlices.ts';

/** Where elements stood before they were shifted, until they are moved in any other way. */
type OriginalLocations = Map<string, ElementLocation>;

function applyMove(locations: OriginalLocations, { id, from, autoPush, saveOriginalLocation }: ElementMove) {
  if (!autoPush) return locations.delete(id);
  return saveOriginalLocation && from ? locations.set(id, from) : locations;
}

function collisionOriginalLocationReducer(state: OriginalLocations = Map(), action: ElementAction): OriginalLocations {
  switch (action.type) {
    case ELEMENT_MOVE_MULTI:
      return (action.moves ?? []).reduce(applyMove, state);
    case ELEMENT_DELETE:
      return state.delete(action.id);
    default:
      return state;
  }
}

export const collisionReducer = combineSlices({ originalLocation: collisionOriginalLocationReducer });
