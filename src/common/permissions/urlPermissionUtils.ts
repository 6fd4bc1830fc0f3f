import { PERMISSION_QUERY_KEY } from './permissionConstants.ts';

export const getBoardUrl = ({ boardId, permissionId }: { boardId: string; permissionId?: string | null }) =>
  permissionId ? `/${boardId}?${PERMISSION_QUERY_KEY}=${permissionId}` : `/${boardId}`;

export function getPermissionIdFromUrlString(url: string | null | undefined): string | null {
  const query = url?.match(/^[^?#]*\?([^#]*)/)?.[1];
  return query ? new URLSearchParams(query).get(PERMISSION_QUERY_KEY) : null;
}
