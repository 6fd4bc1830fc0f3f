import { EllipsisAnimation } from '../../components/animations/EllipsisAnimation.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { useFetchUsersOnMount } from '../../user/fetchUsers/useFetchUsersOnMount.ts';
import { getUserFromUserIdSelector } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { CommentLine } from './CommentLine.tsx';
import { useTypingUserIds } from './useTypingUserIds.ts';

function TypingLine({ userId }: { userId: string }) {
  const user = useAppSelector((state) => getUserFromUserIdSelector(state, { userId }));
  return (
    <CommentLine user={user} active>
      <bdi>{getDisplayName(user)}</bdi> is typing
      <EllipsisAnimation />
    </CommentLine>
  );
}

function CommentThreadStartIndicator({ userId }: { userId: string }) {
  const user = useAppSelector((state) => getUserFromUserIdSelector(state, { userId }));
  useFetchUsersOnMount([userId]);
  return (
    <CommentLine user={user} className="CommentThreadStartIndicator">
      <bdi>{getDisplayName(user)}</bdi> started this thread
    </CommentLine>
  );
}

type CommentActivityProps = { threadId: string; creatorId?: string; hasComments: boolean };

/** Who is typing in the thread, and who has started one that is still empty. */
export function CommentActivity({ threadId, creatorId, hasComments }: CommentActivityProps) {
  const currentUserId = useAppSelector(getCurrentUserId);
  const typingIds = useTypingUserIds(threadId, creatorId);
  const showsStart = creatorId && creatorId !== currentUserId && !hasComments && !typingIds.includes(creatorId);

  return (
    <>
      {showsStart && <CommentThreadStartIndicator userId={creatorId} />}
      {typingIds.length > 0 && (
        <div className={classNames('CommentActivity', { 'has-comments': hasComments })}>
          {typingIds.map((userId) => (
            <TypingLine key={userId} userId={userId} />
          ))}
        </div>
      )}
    </>
  );
}
