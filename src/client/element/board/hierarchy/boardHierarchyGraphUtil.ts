import { compact, mapValues, uniq } from 'es-toolkit';

/** Leads from a board to the ids that it hangs under: its own parent and the boards that hold an alias of it. */
export type BoardHierarchies = Readonly<Record<string, readonly string[]>>;

type ParentIds = Record<string, string | null>;

/**
 * A board's list does not follow what other users move, so it counts only where neither an override nor the board's own
 * parent is known. The substitutions lead from a column to its board.
 */
export const getBoardHierarchiesParentGraph = (
  hierarchies: BoardHierarchies,
  substitutions: ParentIds = {},
  overrides: BoardHierarchies = {},
  ownParentIds: ParentIds = {},
): BoardHierarchies =>
  mapValues(hierarchies, (parentIds, boardId) => {
    const knownIds = compact([...(overrides[boardId] ?? []), ownParentIds[boardId]]);
    return uniq((knownIds.length > 0 ? knownIds : parentIds).map((id) => substitutions[id] ?? id));
  });
