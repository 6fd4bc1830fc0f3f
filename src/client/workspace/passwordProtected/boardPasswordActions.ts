import { fetchBoard } from '../../element/board/boardService.ts';
import { announceArrival } from '../../routing/boardNavigationMiddleware.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { refreshPresence } from '../../utils/collaboration/collaborationActions.ts';
import { setPermissionToken } from '../../utils/permissions/permissionsActions.ts';
import { getClosestPermissionId } from '../../utils/permissions/permissionsSelector.ts';
import { keepUnlockedLink } from '../../utils/permissions/unlockedLinks.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { validatePermissionPasswordHttp } from './elementPasswordService.ts';

/** Answers whether the password was right; the board is then fetched. */
export const unlockBoard =
  ({ boardId, password }: { boardId: string; password: string }): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const permissionId = getClosestPermissionId(getState(), { elementId: boardId });
    const answer = await validatePermissionPasswordHttp({ elementId: boardId, permissionId, password });
    if (!answer.success) return false;

    keepUnlockedLink(answer.token);
    dispatch(setPermissionToken(answer));
    await dispatch(fetchBoard({ boardId, force: true, loadAncestors: true }));
    // Nobody could hear of this user before, nor this user of them.
    dispatch(announceArrival());
    dispatch(refreshPresence()).catch(ignoreFetchFailure);
    return true;
  };
