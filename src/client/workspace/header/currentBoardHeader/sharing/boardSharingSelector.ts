import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getElementPermissionId, getPermissionRecords } from '#client/utils/permissions/permissionsSelector.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getAcl, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIsPublished } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { isPublicAclId } from '#common/permissions/permissionUtil.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';

/** The current board and the boards above it, nearest first. */
export const getCurrentGoverningBoards = createShallowSelector(getElements, getCurrentBoardId, (elements, boardId) =>
  getGoverningBoards((id) => elements.get(id), boardId),
);

/** The board whose link opens the current one: itself, or the nearest published board above it. */
export const getPublishingBoard = (state: RootState) => getCurrentGoverningBoards(state).find(getIsPublished);

export const getLinkAclId = (board: MaybeElement) => Object.keys(getAcl(board) ?? {}).find(isPublicAclId);

/** Nothing while the held record is that of a link which has since been closed or reset. */
export function getPublishedPermissionId(state: RootState, board: MaybeElement) {
  const permissionId = getElementPermissionId(state, { elementId: getElementId(board) });
  const aclId = permissionId && getPermissionRecords(state).get(permissionId)?.get('aclId');
  return aclId && aclId === getLinkAclId(board) ? permissionId : undefined;
}
