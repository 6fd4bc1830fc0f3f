import { fetchBoard } from '../../element/board/boardService.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { setPermissionToken } from '../../utils/permissions/permissionsActions.ts';
import { getClosestPermissionId } from '../../utils/permissions/permissionsSelector.ts';
import { keepUnlockedLink } from '../../utils/permissions/unlockedLinks.ts';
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
    return true;
  };
