import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { getAppUrl } from '../../../../../utils/getAppUrl.ts';

export const getPublicLink = (boardId: string, permissionId?: string) =>
  getAppUrl() + getBoardUrl({ boardId, permissionId });

export const getIframeText = (url: string) => `<iframe src="${url}" width="800" height="500" frameborder="0"></iframe>`;
