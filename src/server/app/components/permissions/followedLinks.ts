import { uniq } from 'es-toolkit';
import type { HeldLink, PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import type { Stores } from '../../serviceContext.ts';
import { createReader, getPermission } from './rights.ts';

type LinkStores = Pick<Stores, 'history' | 'permissions'>;

function getActiveLinks({ history, permissions }: LinkStores, userId: string) {
  const ids = uniq(history.getViews(userId).flatMap(({ permissionId }) => permissionId ?? []));
  return ids.flatMap((id) => permissions.getActive(id) ?? []);
}

/** The links by which the user has opened boards, as far as they still work without a password. */
export const getFollowedLinks = (stores: LinkStores, userId: string) =>
  getActiveLinks(stores, userId).filter(({ passwordHash }) => passwordHash === null);

/** The link by which the user has opened a board that is closed to them without it. It may ask for its password anew. */
export function findNeededLink(stores: LinkStores & Pick<Stores, 'elements'>, userId: string, boardId: string) {
  const isReadableWith = (links: HeldLink[]) => canRead(getPermission(stores.elements, { userId, links }, boardId));
  if (isReadableWith([])) return undefined;
  return getActiveLinks(stores, userId).find(({ aclId }) => isReadableWith([{ aclId, isLocked: false }]));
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

/** The same for many boards: what the holder may read at this moment, by a link that they have followed, too. */
export const createFollowingReader = (stores: Stores, { userId, links = [] }: PermissionHolder) =>
  createReader(stores.elements, { userId, links: [...links, ...(userId ? getFollowedLinks(stores, userId) : [])] });
