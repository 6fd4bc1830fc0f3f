import { compact, maxBy, uniq } from 'es-toolkit';
import type { ReactNode } from 'react';
import type { ElementLike } from '#common/elements/elementModel.ts';
import {
  getCreatedTime,
  getCreator,
  getModifiedBy,
  getModifiedTime,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { formatDate } from '#common/utils/formatDate.ts';
import { friendlyTimeFormatter } from '#common/utils/friendlyTimeFormatter.ts';
import { getCurrentTime, MINUTE, WEEK } from '#common/utils/timeUtil.ts';
import { UserAvatar } from '../../components/userAvatar/UserAvatar.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUser, getCurrentUserId } from '../../user/currentUserSelector.ts';
import { useFetchUsersOnMount } from '../../user/fetchUsers/useFetchUsersOnMount.ts';
import { getUserFromUserIdSelector } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';

const SAME_SITTING = 5 * MINUTE;
/** Older times are given as dates. */
const RELATIVE_TIME_SPAN = 4 * WEEK;

const toRelativeText = (timestamp: number) => friendlyTimeFormatter({ timestamp, showSuffix: true });

/** Within a sentence the time follows on with a blank, and a date with "on". */
function Time({ time, inSentence }: { time?: number; inSentence?: boolean }) {
  if (!time) return null;
  const isDate = getCurrentTime() - time > RELATIVE_TIME_SPAN;
  const text = toRelativeText(time);
  return (
    <span title={formatDate(time, 'd mmm yyyy - HH:MM')}>
      {inSentence ? `${isDate ? ' on' : ''}\u00A0${isDate ? text : text.toLowerCase()}` : text}
    </span>
  );
}

type DetailProps = { userId?: string; deed: string; time?: number; children: ReactNode };

function Detail({ userId, deed, time, children }: DetailProps) {
  const isMe = useAppSelector(getCurrentUserId) === userId;
  const user = useAppSelector((state) => (isMe ? getCurrentUser(state) : getUserFromUserIdSelector(state, { userId })));
  if (!userId) return null;

  return (
    <div className="ModificationDetail">
      <UserAvatar user={user} size={AVATAR_SIZES.REGULAR_SMALL} />
      <div className="lines">
        <div>
          {deed} by {isMe ? 'you' : getDisplayName(user)}
          <Time time={time} inSentence />
        </div>
        <div>{children}</div>
      </div>
    </div>
  );
}

const getLastTime = (element: ElementLike) => getModifiedTime(element) ?? getCreatedTime(element) ?? 0;

/** Who made the elements, if that was one person, and who was the last to change one of them. */
export function ElementModificationDetails({ elements }: { elements: ElementLike[] }) {
  const [creatorId, ...otherCreatorIds] = uniq(elements.map(getCreator));
  const isByOne = otherCreatorIds.length === 0;
  const latest = maxBy(elements, getLastTime);
  const modifierId = getModifiedBy(latest) ?? getCreator(latest);
  const createdTime = Math.min(...elements.map((element) => getCreatedTime(element) ?? 0));
  const modifiedTime = latest ? getLastTime(latest) : createdTime;
  useFetchUsersOnMount(uniq(compact([creatorId, modifierId])));

  if (!isByOne || creatorId !== modifierId) {
    return (
      <>
        <Detail userId={isByOne ? creatorId : undefined} deed="Created">
          <Time time={createdTime} />
        </Detail>
        <Detail userId={modifierId} deed="Modified">
          <Time time={modifiedTime} />
        </Detail>
      </>
    );
  }

  const isClose =
    modifiedTime - createdTime < SAME_SITTING || toRelativeText(createdTime) === toRelativeText(modifiedTime);
  return (
    <Detail userId={creatorId} deed="Created" time={isClose ? undefined : createdTime}>
      {!isClose && 'Last modified'}
      <Time time={modifiedTime} inSentence={!isClose} />
    </Detail>
  );
}
