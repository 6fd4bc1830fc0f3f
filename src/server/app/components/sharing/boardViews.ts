import { getViewsRoute, type ViewsResponse } from '#common/api/sharingApi.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { USER_GUEST_NAVIGATE } from '#common/users/userConstants.ts';
import { getLiveActivityChannel } from '#common/utils/socket/socketChannels.ts';
import { readText } from '../../http/input.ts';
import type { GuestCall, Route, UserCall } from '../../http/route.ts';
import { toGuestView } from '../users/userViews.ts';
import { requireManagedBoard } from './sharedBoard.ts';

const MAX_DEVICE_ID_LENGTH = 100;

/** Guests have no socket to announce themselves on: they name their device when they fetch the board in view. */
export function countGuestView({ user, query, db, history, publisher }: GuestCall, newBoardId: string) {
  const deviceId = readText(query, 'deviceId')?.slice(0, MAX_DEVICE_ID_LENGTH);
  if (user || !deviceId) return;

  const timestamp = Date.now();
  db.writeIfPossible(() => history.recordGuestView(deviceId, newBoardId, timestamp));
  publisher.publish([getLiveActivityChannel(newBoardId)], {
    type: USER_GUEST_NAVIGATE,
    newBoardId,
    deviceId,
    timestamp,
  });
}

/** The views of those who came by the link, without their addresses. Whoever is named on the board needs no link. */
function getViews(call: UserCall): ViewsResponse {
  const { elements, users, history } = call;
  const elementId = requireManagedBoard(call)._id;
  const namedIds = getPersonEntries(getGoverningBoards(elements.get, elementId)).map(({ aclId }) => aclId);

  const views = history.getVisits(elementId).flatMap(({ userId, lastView, viewCount }) => {
    const viewer = users.get(userId);
    if (!viewer || !lastView || viewer.settings?.enableAnonymousViewing || namedIds.includes(userId)) return [];
    return { elementId, viewer: toGuestView(viewer), lastView, viewCount };
  });
  return { views, guestViews: history.getGuestViews(elementId) };
}

export const boardViewRoutes: Route[] = [{ method: 'GET', path: getViewsRoute(':boardId'), handle: getViews }];
