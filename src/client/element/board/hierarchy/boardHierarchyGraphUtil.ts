import { mapValues } from 'es-toolkit';

/** Leads from a board to the ids that it hangs under: its own parent and the boards that hold an alias of it. */
export type BoardHierarchies = Readonly<Record<string, readonly string[]>>;

type Substitutions = Record<string, string | null>;

const substitute = (ids: readonly string[], substitutions: Substitutions) => ids.map((id) => substitutions[id] ?? id);

/** A board's override takes the place of its list, and only the ids of overrides are substituted. */
export const getBoardHierarchiesParentGraph = (
  hierarchies: BoardHierarchies,
  substitutions: Substitutions = {},
  overrides: BoardHierarchies = {},
): BoardHierarchies =>
  mapValues(hierarchies, (parentIds, boardId) => {
    const override = overrides[boardId];
    return override ? substitute(override, substitutions) : parentIds;
  });
