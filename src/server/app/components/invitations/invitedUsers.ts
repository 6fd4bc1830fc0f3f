import { ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import type { ElementAcl } from '#common/elements/elementModel.ts';
import { addOrUpdateNotifications } from '#common/notifications/notificationActions.ts';
import { isOwner } from '#common/permissions/permissionUtil.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { ServiceContext, Stores } from '../../serviceContext.ts';
import { isDeleted } from '../elementStore/elementRows.ts';
import { createObjectId } from '../ids/idSource.ts';
import { announceAcl } from '../sharing/announceAccess.ts';
import { addHomeAlias } from '../users/homeAliases.ts';
import type { StoredUser } from '../users/userStore.ts';

/**
 * The record that stands for an address until its owner signs up, so that access lists can name it. People's colours
 * follow from the second in their ids, so those who are invited together get one each, by their place in the invitation.
 */
export function getOrAddInvitedUser({ users }: Stores, email: string, place: number) {
  const _id = createObjectId(Date.now() - place * SECOND);
  const user = users.getInvited(email) ?? { _id, email, isInvited: true, isRegistered: false };
  if (!users.get(user._id)) users.add(user);
  return user;
}

/** Gives the user a way to each board that has been shared with `aclId`. */
export function linkSharedBoards(stores: Stores, user: StoredUser, aclId = user._id) {
  for (const linkTo of stores.elements.getBoardIdsGrantedTo(aclId)) {
    const board = stores.elements.get(linkTo);
    if (board && !isDeleted(board) && !isOwner(board.acl?.[user._id] ?? 0)) addHomeAlias(stores, user, { linkTo });
  }
}

/** Where both have an entry, a block on either holds (it is the sign bit), except against the owner. */
function handOver(acl: ElementAcl, invitedId: string, userId: string): ElementAcl {
  const { [invitedId]: invitedValue = 0, [userId]: ownValue = 0, ...others } = acl;
  return { ...others, [userId]: isOwner(ownValue) ? ownValue : ownValue | invitedValue };
}

/** Hands what was shared with an address to the account that has proved to own it. */
export function mergeInvitedUser(context: ServiceContext, email: string, userId: string) {
  const { users, codes, elements, notifications, publisher } = context;
  const invited = users.getInvited(email);
  const user = users.get(userId);
  if (!invited || !user) return;

  linkSharedBoards(context, user, invited._id);
  const boards = elements.getBoardIdsNaming(invited._id).flatMap((id) => elements.get(id) ?? []);
  for (const board of boards) elements.save({ ...board, acl: handOver(board.acl ?? {}, invited._id, userId) });
  const news = notifications.getUnviewed(invited._id).map((notification) => ({ ...notification, userId }));
  for (const notification of news) notifications.save(notification);
  codes.handOver(invited._id, userId);
  users.remove(invited._id);

  for (const { _id } of boards) announceAcl(context, _id);
  publisher.publish([getPersonalUserChannel(userId)], addOrUpdateNotifications({ userId, notifications: news }));
  // The user's own windows may remember a board as refused.
  const changedIds = [...boards.map(({ _id }) => _id), user.rootBoardId ?? []].flat();
  for (const id of changedIds) publisher.publish([getPersonalUserChannel(userId)], { type: ELEMENT_FORCE_LOAD, id });
}
