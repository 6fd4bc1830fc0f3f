/*
 * Shows who is viewing a board right now, as a link to that board. The title is read from the
 * store, and the board is requested on mount because it may not be loaded yet.
 */
import { useEffect } from 'react';
import { fetchElements } from '#client/element/elementService.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { Link } from '#client/routing/Link.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { BaseNotificationEntry, NotificationFigureUser, UserNames } from './notificationEntryParts.tsx';

export function NotificationEntryLiveEditing({ boardId, users }: { boardId: string; users: object[] }) {
  const dispatch = useAppDispatch();
  const title = useAppSelector((state) => getTitle(getElements(state).get(boardId)));

  // Repeats when boardId changes. A failed request is swallowed on purpose: the entry stays usable
  // and reads "a board" until a title turns up.
  useEffect(() => {
    dispatch(fetchElements({ elementIds: [boardId] })).catch(ignoreFetchFailure);
  }, [dispatch, boardId]);

  // One user gives "is viewing", any other number "are viewing".
  return (
    <Link className="NotificationEntryLiveEditing" to={getBoardUrl({ boardId })}>
      <BaseNotificationEntry figure={<NotificationFigureUser actors={users} icon="notification-live" />} time="Now">
        <UserNames users={users} /> {users.length === 1 ? 'is' : 'are'} viewing {title || 'a board'}
      </BaseNotificationEntry>
    </Link>
  );
}
