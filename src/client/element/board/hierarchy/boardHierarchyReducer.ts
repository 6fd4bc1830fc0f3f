import { compact, omit } from 'es-toolkit';
import type { ElementAction, ElementMove } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
} from '#common/elements/elementConstants.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { BoardHierarchiesAction } from './boardHierarchiesActions.ts';
import {
  BOARD_HIERARCHIES_LOAD,
  BOARD_HIERARCHIES_LOAD_ELEMENTS,
  BOARD_HIERARCHIES_REMOVE,
} from './boardHierarchiesConstants.ts';
import type { BoardHierarchies } from './boardHierarchyGraphUtil.ts';

function handleElementMove(state: BoardHierarchies, { id, location, from }: ElementMove): BoardHierarchies {
  const parentIds = state[id];
  const to = location.parentId;
  if (!parentIds || !to || to === from?.parentId) return state;
  return { ...state, [id]: [to, ...parentIds.filter((parentId) => parentId !== to && parentId !== from?.parentId)] };
}

function handleElementLoad(state: BoardHierarchies, elements: readonly ElementLike[]): BoardHierarchies {
  const additions = elements.flatMap((element) => {
    const id = getElementId(element);
    return id && isBoard(element) && !state[id] ? [[id, compact([getParentId(element)])]] : [];
  });
  return additions.length > 0 ? { ...state, ...Object.fromEntries(additions) } : state;
}

const withoutBoards = (state: BoardHierarchies, ids: readonly string[]) =>
  ids.some((id) => state[id]) ? omit(state, ids) : state;

export function boardHierarchyReducer(
  state: BoardHierarchies = {},
  action: BoardHierarchiesAction | ElementAction,
): BoardHierarchies {
  switch (action.type) {
    case ELEMENT_CREATE:
    case ELEMENT_SET_TYPE:
      return isBoard(action.elementType)
        ? { ...state, [action.id]: compact([action.location?.parentId]) }
        : withoutBoards(state, [action.id]);
    case ELEMENT_MOVE_MULTI:
      return action.moves.reduce(handleElementMove, state);
    case ELEMENT_MOVE_AND_UPDATE:
      return handleElementMove(state, action);
    case ELEMENT_DELETE:
      return withoutBoards(state, [action.id]);
    case BOARD_HIERARCHIES_LOAD:
      return { ...state, ...action.boardHierarchies };
    case BOARD_HIERARCHIES_LOAD_ELEMENTS:
      return handleElementLoad(state, action.elements);
    case BOARD_HIERARCHIES_REMOVE:
      return withoutBoards(state, action.boardIds);
    default:
      return state;
  }
}
