import { uniq } from 'es-toolkit';
import { canRead } from '#common/permissions/permissionUtil.ts';
import type { Stores } from '../../serviceContext.ts';
import { getPermission } from './rights.ts';

/** The links by which the user has opened boards, as far as they still work without a password. */
export function getFollowedLinks({ history, permissions }: Pick<Stores, 'history' | 'permissions'>, userId: string) {
  const ids = uniq(history.getViews(userId).flatMap(({ permissionId }) => permissionId ?? []));
  return ids.flatMap((id) => permissions.getActive(id) ?? []).filter(({ passwordHash }) => passwordHash === null);
}

/** What the user needs to read the board: no link, or the one of those followed that opens it. Nothing if they may not. */
export function findReadingLinks(stores: Stores, userId: string, boardId: string) {
  const isReadableWith = (links: ReturnType<typeof getFollowedLinks>) =>
    canRead(getPermission(stores.elements, { userId, links }, boardId));
  if (isReadableWith([])) return [];
  return getFollowedLinks(stores, userId)
    .map((link) => [link])
    .find(isReadableWith);
}
