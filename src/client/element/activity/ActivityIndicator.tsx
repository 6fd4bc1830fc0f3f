/*
 * Draws the dot for activity on an element or comment and, when `toggleVal` is set, the names
 * behind it. The dot's ref goes to `useMarkAsSeenInView`, so the dot is what has to be in view,
 * not the words beside it.
 */
import { uniq } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { fetchUsersById } from '../../user/userService.ts';
import { getUsers } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import { ActivityDot } from './ActivityDot.tsx';
import { ActivityIndicatorChangeDescription } from './ActivityIndicatorChangeDescription.tsx';
import type { ElementActivityEntry } from './elementActivityTypes.ts';
import { useMarkAsSeenInView } from './useMarkAsSeenInView.ts';

function Description({ activity: { type, actorIds } }: { activity: ElementActivityEntry }) {
  const dispatch = useAppDispatch();
  const users = useAppSelector(getUsers);
  // The actor ids may repeat, since `combineBoardActivity` joins them without removing duplicates.
  const names = uniq(actorIds).map((id) => getDisplayName(users.get(id)));

  // This runs when the description is mounted, so users are fetched once the names are wanted, and
  // again when `actorIds` is a new array.
  useEffect(() => {
    void dispatch(fetchUsersById(actorIds));
  }, [dispatch, actorIds]);

  return names.length > 0 && <ActivityIndicatorChangeDescription activityType={type} activityUserNames={names} />;
}

type ActivityIndicatorProps = {
  /** The id of the element or the comment. */
  id: string;
  activity: ElementActivityEntry;
  /** Whether the mark also says who did what. */
  toggleVal?: boolean;
};

export function ActivityIndicator({ id, activity, toggleVal }: ActivityIndicatorProps) {
  const dotRef = useRef<HTMLDivElement>(null);
  useMarkAsSeenInView(dotRef, id, activity);

  return (
    <div className="ActivityIndicator">
      <ActivityDot ref={dotRef} />
      {toggleVal && <Description activity={activity} />}
    </div>
  );
}
