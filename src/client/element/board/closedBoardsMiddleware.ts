import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementUpdateAclAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE_ACL } from '#common/elements/elementConstants.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import type { AppMiddleware, RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import type { asyncResourceFetchError } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import {
  AsyncResourceType,
  RESOURCES_FETCH_ERROR,
} from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { isBoardAccessDeniedError } from './boardErrorUtils.ts';
import { forgetClosedBoard } from './forgetClosedBoard.ts';

type FetchErrorAction = ReturnType<typeof asyncResourceFetchError>;

const isReadable = (state: RootState, elementId: string) => canRead(getElementPermissions(state, { elementId }));

/** Notices when a board is closed to the user: at once by its access list, or by a refusal when they were away. */
export const closedBoardsMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const before = getState();
    const result = next(action);
    for (const member of flattenBatch(action)) {
      if (isAction<ElementUpdateAclAction>(member, ELEMENT_UPDATE_ACL)) {
        const { id } = member;
        if (isReadable(before, id) && !isReadable(getState(), id)) dispatch(forgetClosedBoard(id));
      } else if (isAction<FetchErrorAction>(member, RESOURCES_FETCH_ERROR)) {
        if (member.resource !== AsyncResourceType.boards) continue;
        for (const { id } of member.errors.filter(isBoardAccessDeniedError)) if (id) dispatch(forgetClosedBoard(id));
      }
    }
    return result;
  };
