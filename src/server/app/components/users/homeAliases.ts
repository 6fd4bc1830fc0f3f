import { ElementType } from '#common/elements/elementTypes.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { SYSTEM_USER_ID } from '#common/users/userConstants.ts';
import { isFeatureEnabledForUser } from '#common/users/utils/userPropertyUtils.ts';
import type { Stores } from '../../serviceContext.ts';
import { getEndOfList } from '../elementChanges/elementWrites.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { StoredUser } from './userStore.ts';
import { toOwnView } from './userViews.ts';

/** Users with the sidebar have a place of their own for what others share with them. */
const getArrivalBoardId = (user: StoredUser, experiments: Stores['experiments']) =>
  isFeatureEnabledForUser(ExperimentId.favouritesSidebarPrototype, toOwnView(user, experiments))
    ? user.sharedRootId
    : user.rootBoardId;

/** Puts a link to somebody else's board into the inbox of the user's home board and answers it, unless there is one. */
export function addHomeAlias(
  { ids, elements, experiments }: Stores,
  user: StoredUser,
  content: { linkTo: string; permissionId?: string },
) {
  const parentId = getArrivalBoardId(user, experiments);
  const links = elements.getRowsLinkingTo(content.linkTo);
  if (!parentId || links.some(({ boardId, state }) => boardId === parentId && state === 'PRESENT')) return undefined;

  const alias: StoredElement = {
    _id: ids.nextElementId(),
    elementType: ElementType.ALIAS_TYPE,
    location: getEndOfList(elements, parentId),
    content,
    meta: { creator: SYSTEM_USER_ID, modifiedBy: SYSTEM_USER_ID, createdTime: Date.now() },
  };
  elements.save(alias);
  return alias;
}
