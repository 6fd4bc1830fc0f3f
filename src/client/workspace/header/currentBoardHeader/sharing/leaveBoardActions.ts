import { getCurrentBoard, getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { navigateToRootWorkspace } from '#client/routing/navigationActions.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getAcl } from '#common/elements/utils/elementPropertyUtils.ts';
import { canRead, isOwner } from '#common/permissions/permissionUtil.ts';
import { describeSharingFailure, removeSharedUser } from './sharingService.ts';

/** Only what was shared with the user by name can be left, and an owner has to hand the board over first. */
export function canLeaveCurrentBoard(state: RootState) {
  const value = getAcl(getCurrentBoard(state))?.[getCurrentUserId(state)];
  return canRead(value) && !isOwner(value);
}

/** Goes home at once, so that the user is not told of the access they have given up. */
const leaveCurrentBoard = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const state = getState();
  await removeSharedUser({ boardId: getCurrentBoardId(state) ?? '', userId: getCurrentUserId(state) });
  dispatch(navigateToRootWorkspace());
};

export const askToLeaveBoard = (): AppThunk<Promise<void>> => async (dispatch) => {
  if (!window.confirm('Are you sure you want to leave this board?')) return;
  await dispatch(leaveCurrentBoard()).catch((error) => window.alert(describeSharingFailure(error)));
};
