import type { ElementLike } from '#common/elements/elementModel.ts';
import {
  BOARD_HIERARCHIES_LOAD,
  BOARD_HIERARCHIES_LOAD_ELEMENTS,
  BOARD_HIERARCHIES_REMOVE,
} from './boardHierarchiesConstants.ts';
import type { BoardHierarchies } from './boardHierarchyGraphUtil.ts';

export const boardHierarchiesLoad = (boardHierarchies: BoardHierarchies) =>
  ({ type: BOARD_HIERARCHIES_LOAD, boardHierarchies }) as const;

/** Adds the boards among the elements that are not known yet. */
export const boardHierarchiesLoadElements = (elements: readonly ElementLike[]) =>
  ({ type: BOARD_HIERARCHIES_LOAD_ELEMENTS, elements }) as const;

export const boardHierarchiesRemove = (boardIds: readonly string[]) =>
  ({ type: BOARD_HIERARCHIES_REMOVE, boardIds }) as const;

export type BoardHierarchiesAction = ReturnType<
  typeof boardHierarchiesLoad | typeof boardHierarchiesLoadElements | typeof boardHierarchiesRemove
>;
