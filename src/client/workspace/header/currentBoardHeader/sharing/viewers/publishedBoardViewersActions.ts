import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getElementPermissionTokens } from '#client/utils/permissions/permissionTokenActions.ts';
import { asyncResource } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '#client/utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '#client/utils/services/http/http.ts';
import { getViewsRoute, type ViewsResponse } from '#common/api/sharingApi.ts';
import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import { loadPublishedBoardViewers } from './publishedBoardViewersReducer.ts';

/** Always asks: only a fetch brings the signed-in people who have come for the first time. */
export const fetchCurrentBoardPublishedBoardViewers = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState()) ?? '';
  await dispatch(
    asyncResource(
      AsyncResourceType.publishedBoardViewers,
      boardId,
      true,
    )(async (_ids, isAbandoned) => {
      const tokens = await dispatch(getElementPermissionTokens({ elementId: boardId }));
      const headers = { [CUSTOM_HTTP_HEADERS.PERMISSION_TOKENS]: tokens.join(',') };
      const { data } = await http<ViewsResponse>({ url: getViewsRoute(boardId), headers });
      if (!isAbandoned()) dispatch(loadPublishedBoardViewers(boardId, data));
    }),
  );
};
