import { compact } from 'es-toolkit';
import type { ImQVElementMap } from '#common/elements/elementModel.ts';
import { getElementIds, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getGoverningBoards, getUserPermissionsForElement } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { findMissingAncestorId } from './boardAncestry.ts';
import type { BoardHierarchies } from './hierarchy/boardHierarchyGraphUtil.ts';

/** Where a board sits in the user's tree of boards. */
export type Breadcrumb = {
  /** Board ids from the topmost one reached down to the board itself. It may lead through aliases. */
  path: string[];
  /** The boards that the board really lies in, and the board itself. */
  fullPath: string[];
  /** Whether the path does not reach the user's home board. */
  detached: boolean;
  complete: boolean;
  /** The elements that must be fetched before the path is complete. */
  missingElementIds?: string[];
};

type BoardTree = {
  rootBoardId: string | undefined;
  elements: ImQVElementMap;
  aclIds: readonly string[];
  boardIdToAliasIds: Record<string, readonly string[]>;
  parentGraph: BoardHierarchies;
  /** Boards that another fetch would not bring, such as the unreadable parent of a shared board. */
  settledBoardIds: readonly string[];
};

/** The loaded boards from `elementId` upwards that the user may read. */
function getReadableBoardIds({ elements, aclIds }: BoardTree, elementId: string | undefined) {
  const holder = { links: aclIds.map((aclId) => ({ aclId })) };
  const boardIds = getElementIds(getGoverningBoards((id) => elements.get(id), elementId));
  return boardIds.filter((id) => canRead(getUserPermissionsForElement(elements, id, holder)));
}

/** The parents of a board, its own place first: an alias is taken only where that does not lead home. */
const getParentIds = ({ elements, boardIdToAliasIds, parentGraph }: BoardTree, boardId: string) =>
  compact([
    ...[boardId, ...(boardIdToAliasIds[boardId] ?? [])].map((id) => getParentId(elements.get(id))),
    ...(parentGraph[boardId] ?? []),
  ]);

export function calculateBreadcrumb(boardId: string | null | undefined, tree: BoardTree): Breadcrumb {
  if (!boardId) return { path: [], fullPath: [], detached: true, complete: false };

  const visited = new Set<string>();
  const missingIds = new Set<string>();

  function noteMissingAncestor(elementId: string) {
    const id = findMissingAncestorId(tree.elements, elementId);
    if (id && !tree.settledBoardIds.includes(id)) missingIds.add(id);
  }

  function findPathHome(id: string | undefined): string[] | undefined {
    if (!id || visited.has(id)) return undefined;
    if (id === tree.rootBoardId) return [id];

    visited.add(id);
    for (const parentId of getParentIds(tree, id)) {
      noteMissingAncestor(parentId);
      const path = findPathHome(getReadableBoardIds(tree, parentId)[0]);
      if (path) return [...path, id];
    }
    return undefined;
  }

  noteMissingAncestor(boardId);
  const pathHome = findPathHome(boardId);
  const ancestorIds = getReadableBoardIds(tree, boardId).filter((id) => id !== boardId);
  const fullPath = [...ancestorIds.reverse(), boardId];
  const complete = missingIds.size === 0;

  return {
    path: pathHome ?? fullPath,
    fullPath,
    detached: !pathHome,
    complete,
    ...(!complete && { missingElementIds: [...missingIds] }),
  };
}
