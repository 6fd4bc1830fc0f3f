import { ElementType } from '#common/elements/elementTypes.ts';
import { SYSTEM_USER_ID } from '#common/users/userConstants.ts';
import type { Stores } from '../../serviceContext.ts';
import { getEndOfList } from '../elementChanges/elementWrites.ts';
import type { StoredUser } from './userStore.ts';

/** Puts a link to somebody else's board into the inbox of the user's home board, unless there is one on it. */
export function addHomeAlias(
  { ids, elements }: Stores,
  { rootBoardId }: StoredUser,
  content: { linkTo: string; permissionId?: string },
) {
  const links = elements.getRowsLinkingTo(content.linkTo);
  if (!rootBoardId || links.some(({ boardId, state }) => boardId === rootBoardId && state === 'PRESENT')) return;

  const now = Date.now();
  elements.save({
    _id: ids.nextElementId(),
    elementType: ElementType.ALIAS_TYPE,
    location: getEndOfList(elements, rootBoardId),
    content,
    meta: { creator: SYSTEM_USER_ID, modifiedBy: SYSTEM_USER_ID, createdTime: now },
  });
}
