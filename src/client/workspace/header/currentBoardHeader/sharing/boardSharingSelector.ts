import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getElementPermissionId, getPermissionRecords } from '#client/utils/permissions/permissionsSelector.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getAcl, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIsPublished } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards, isEditorByName } from '#common/permissions/permissionResolver.ts';
import { isPublicAclId } from '#common/permissions/permissionUtil.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';

/** The current board and the boards above it, nearest first. */
export const getCurrentGoverningBoards = createShallowSelector(getElements, getCurrentBoardId, (elements, boardId) =>
  getGoverningBoards((id) => elements.get(id), boardId),
);

/** Whether the user decides who else may open the board. Others who edit it only see its link, and can pass that on. */
export const canManageBoard = (state: RootState, boardId: string | null | undefined) =>
  isEditorByName((id) => getElements(state).get(id), boardId, getCurrentUserId(state));

export const canManageCurrentBoard = (state: RootState) => canManageBoard(state, getCurrentBoardId(state));

/** The board whose link opens the current one: itself, or the nearest published board above it. */
export const getPublishingBoard = (state: RootState) => getCurrentGoverningBoards(state).find(getIsPublished);

export const getLinkAclId = (board: MaybeElement) => Object.keys(getAcl(board) ?? {}).find(isPublicAclId);

/** Nothing while the held record is that of a link which has since been closed or reset. */
export function getPublishedPermissionId(state: RootState, board: MaybeElement) {
  const permissionId = getElementPermissionId(state, { elementId: getElementId(board) });
  const aclId = permissionId && getPermissionRecords(state).get(permissionId)?.get('aclId');
  return aclId && aclId === getLinkAclId(board) ? permissionId : undefined;
}
