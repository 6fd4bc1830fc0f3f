import { withAnalytics } from '#client/analytics/analyticsGateway.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { http } from '#client/utils/services/http/http.ts';
import {
  type EditorsResponse,
  getEditorRoute,
  getEditorsRoute,
  getOwnerRoute,
  getShareRoute,
  type ShareRequest,
} from '#common/api/sharingApi.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';

// What these requests change arrives over the socket.

export type EditorOfBoard = { boardId: string; userId: string };

export const describeSharingFailure = (error: unknown) =>
  describeFailure(error, 'Something went wrong, please try again');

export async function shareBoardWithUsers({ boardId, ...data }: ShareRequest & { boardId: string }) {
  await http({ url: getShareRoute(boardId), method: 'post', data });
  withAnalytics(({ events }) => events.boardShared(data));
}

export const fetchEditors = async (boardId: string) =>
  (await http<EditorsResponse>({ url: getEditorsRoute(boardId) })).data;

export const setUserPermissionsFull = ({ boardId, userId }: EditorOfBoard) =>
  http({ url: getEditorRoute(boardId, userId), method: 'put', data: { permissions: PERMISSION_VALUES.FULL_ACCESS } });

export const removeSharedUser = ({ boardId, userId }: EditorOfBoard) =>
  http({ url: getEditorRoute(boardId, userId), method: 'delete' });

export const transferBoardOwnership = ({ boardId, userId }: EditorOfBoard) =>
  http({ url: getOwnerRoute(boardId), method: 'put', data: { userId } });
