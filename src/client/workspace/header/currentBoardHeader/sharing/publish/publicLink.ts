import { getAppUrl } from '#client/utils/getAppUrl.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';

export const getPublicLink = (boardId: string, permissionId?: string) =>
  getAppUrl() + getBoardUrl({ boardId, permissionId });

export const getIframeText = (url: string) => `<iframe src="${url}" width="800" height="500" frameborder="0"></iframe>`;
