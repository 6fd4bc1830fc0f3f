import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { createAlias } from '#client/element/alias/aliasActions.ts';
import { fetchBoard } from '#client/element/board/boardService.ts';
import { deselectAllElements } from '#client/element/selection/selectionActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { getClosestPermissionId } from '#client/utils/permissions/permissionsSelector.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { breadcrumbSelector } from '../../breadcrumbs/breadcrumbSelector.ts';

/** Puts an alias of the topmost board of the trail at the top of the home board's inbox. */
export const saveCurrentBoardToHome = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const state = getState();
  const homeId = getCurrentUserRootBoardId(state);
  const boardId = breadcrumbSelector(state).path[0] ?? getCurrentBoardId(state);
  if (!homeId || !boardId) return;

  // The top of a list is known only with its contents.
  await dispatch(fetchBoard({ boardId: homeId }));

  const permissionId = getClosestPermissionId(state, { elementId: boardId });
  const location = { parentId: homeId, section: BoardSection.INBOX, position: { index: 0 } };
  dispatch(createAlias({ boardId, permissionId, location }));
  dispatch(deselectAllElements());
};
