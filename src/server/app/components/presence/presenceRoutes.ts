import { partition } from 'es-toolkit';
import { USERS_ACTIVITY_ROUTE, type UsersActivityResponse } from '#common/api/usersApi.ts';
import { USER_ONLINE_STATUSES } from '#common/users/userConstants.ts';
import { readList, readText } from '../../http/input.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { createReader } from '../permissions/rights.ts';

function getActivity({ query, user, users, elements, holder, publisher }: UserCall): UsersActivityResponse {
  const { canRead } = createReader(elements, holder);
  const askedIds = readList(query, 'ids');
  const contactIds = [...users.getShareCounts(user._id).keys()].filter(
    (id) => askedIds.length === 0 || askedIds.includes(id),
  );
  const [onlineIds, disconnectedUserIds] = partition(contactIds, (id) => publisher.getPresence(id).isOnline);

  // Somebody who came by a link, or through a board above, is no contact.
  const boardId = readText(query, 'boardId');
  const viewerIds = (boardId && canRead(boardId) ? publisher.getViewerIds(boardId) : []).filter(
    (id) => id !== user._id && !users.get(id)?.settings?.enableAnonymousViewing,
  );

  function describe(_id: string) {
    const { currentBoardId, selections, timestamp } = publisher.getPresence(_id);
    return {
      _id,
      onlineStatus: USER_ONLINE_STATUSES.CONNECTED,
      currentBoardId: currentBoardId && canRead(currentBoardId) ? currentBoardId : null,
      selectedElementIds: [...selections].flatMap(([id, boardId]) => (canRead(boardId) ? id : [])).join(','),
      timestamp,
    };
  }

  return {
    users: Object.fromEntries([...onlineIds, ...viewerIds].map((id) => [id, describe(id)])),
    disconnectedUserIds,
  };
}

export const presenceRoutes: Route[] = [{ method: 'GET', path: USERS_ACTIVITY_ROUTE, handle: getActivity }];
