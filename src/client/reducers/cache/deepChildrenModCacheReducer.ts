/*
 * Keeps a mark for each container whose contents changed. An action is first turned into the ids
 * of the containers it touches, then these all get one common mark that is higher than any they
 * had. Actions that touch no container give back the same map, so a comparison by reference shows
 * whether anything changed.
 */
import { compact } from 'es-toolkit';
import { Map } from 'immutable';
import type { ElementAction, ElementMove } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_LOAD, ELEMENTS_PURGE } from '#common/elements/elementsConstants.ts';
import { isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { ElementLoadAction } from '../../element/actions/elementLoadActions.ts';

/** Container id to the time when its contents last changed. */
export type DeepChildrenModCache = Map<string, number>;

function updateDeepChildrenMod(
  cache: DeepChildrenModCache,
  ids: readonly (string | null | undefined)[],
  time = getCurrentTime(),
): DeepChildrenModCache {
  // Elements without a parent yield undefined or null here, and several elements of one board
  // yield its id repeatedly.
  const containerIds = compact([...new Set(ids)]);
  if (containerIds.length === 0) return cache;

  // A second change within one millisecond must still give a new map.
  const mark = containerIds.reduce((latest, id) => Math.max(latest, cache.get(id, 0) + 1), time);
  // With a time of 100 and A already at 100, a change to A and B marks both 101. The mark also
  // rises when the clock is set back.
  return containerIds.reduce((marked, id) => marked.set(id, mark), cache);
}

/**
 * Reordering inside one container keeps its set of children, so it leaves no mark.
 */
const isMoveRelevant = ({ location, from }: ElementMove) => from?.parentId !== location.parentId;

const getMoveIds = ({ location, from }: ElementMove) => [location.parentId, from?.parentId];

function getChangedContainerIds(action: ElementAction | ElementLoadAction) {
  switch (action.type) {
    case ELEMENTS_LOAD:
      return Object.values(action.elements ?? {}).map((element) => element.location?.parentId);
    case ELEMENTS_PURGE:
      return action.boardIds;
    case ELEMENT_CREATE:
    case ELEMENT_DELETE:
    case ELEMENT_MOVE_AND_UPDATE:
      return [action.location?.parentId];
    case ELEMENT_MOVE_MULTI:
      return action.moves.filter(isMoveRelevant).flatMap(getMoveIds);
    case ELEMENT_SET_TYPE:
      // The element itself is the container here, not its parent.
      return isContainerType(action.elementType) ? [action.id] : undefined;
    default:
      return undefined;
  }
}

export function deepChildrenModCacheReducer(
  state: DeepChildrenModCache = Map(),
  action: ElementAction | ElementLoadAction,
): DeepChildrenModCache {
  const ids = getChangedContainerIds(action);
  return ids ? updateDeepChildrenMod(state, ids) : state;
}
