import { createCustomEqualDeepSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { calculateBreadcrumb } from '../../element/board/boardBreadcrumbUtils.ts';
import { getSettledBoardIds } from '../../element/board/boardSelector.ts';
import {
  boardIdToAliasIdsMapSelector,
  fullVirtualBoardParentGraphSelector,
  parentIdMapSelector,
} from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getCurrentUserRootBoardId } from '../../user/currentUserSelector.ts';
import { getAclIds } from '../../utils/permissions/permissionsSelector.ts';

/** The first input, the element map, changes with every edit; the last one only when the structure does. */
const breadcrumbSelectorEqualityChecker = (last: readonly unknown[], next: readonly unknown[]) =>
  next.every((input, index) => index === 0 || input === last[index]);

export const breadcrumbSelector = createCustomEqualDeepSelector(breadcrumbSelectorEqualityChecker)(
  getElements,
  getCurrentBoardId,
  getCurrentUserRootBoardId,
  getAclIds,
  boardIdToAliasIdsMapSelector,
  fullVirtualBoardParentGraphSelector,
  getSettledBoardIds,
  parentIdMapSelector,
  (elements, boardId, rootBoardId, aclIds, boardIdToAliasIds, parentGraph, settledBoardIds, _parentIdMap) =>
    calculateBreadcrumb(boardId, { rootBoardId, elements, aclIds, boardIdToAliasIds, parentGraph, settledBoardIds }),
);
