import { useEffect, useRef, useState } from 'react';
import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { getCreator } from '#common/elements/utils/elementPropertyUtils.ts';
import { ErrorBoundary } from '../../components/error/ErrorBoundary.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { getDuplicateLoading, getDuplicateOriginalIdSelector } from '../duplicate/elementDuplicateSelector.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import { useScrollToMatch } from '../elementFilter/useScrollToMatch.ts';
import { Comment } from './Comment.tsx';
import { CommentActivity } from './CommentActivity.tsx';
import { CommentComposer } from './CommentComposer.tsx';
import type { ThreadViewProps } from './commentViewTypes.ts';
import { makeGetThreadCommentList } from './store/commentsSelector.ts';
import './CommentThread.scss';

/**
 * Scrolls to the user's own new comment. Otherwise a popup's list stays at its end, or where the reader has scrolled.
 */
function useScrollToOwnComment(latest: CommentRecord | undefined) {
  const ref = useRef<HTMLDivElement>(null);
  const currentUserId = useAppSelector(getCurrentUserId);
  const ownId = latest?.userId === currentUserId ? latest._id : undefined;

  useEffect(() => {
    // The end is where a reversed list starts.
    if (ownId && ref.current) ref.current.scrollTop = 0;
  }, [ownId]);

  return ref;
}

const BrokenComment = () => <div className="BrokenComment">This comment cannot be shown</div>;

/** The open thread. Until the service has filled it, a copy shows the comments of its original. */
export function CommentThread(props: ThreadViewProps) {
  const { elementId, element } = props;
  const [getCommentList] = useState(makeGetThreadCommentList);
  const isDuplicating = useAppSelector((state) => !!getDuplicateLoading(state, props));
  const comments = useAppSelector((state) =>
    getCommentList(state, { threadId: (isDuplicating && getDuplicateOriginalIdSelector(state, props)) || elementId }),
  );

  const thread = { ...props, isEditable: !!props.isEditable && !props.inTrash && !isDuplicating };
  const hasComments = comments.length > 0;
  const threadRef = useScrollToOwnComment(comments.at(-1));
  useScrollToMatch(threadRef, hasComments ? props.filterQuery : undefined);

  return (
    <ElementSheet {...props} baseClass={classNames('CommentThread', { 'has-comments': hasComments })}>
      {hasComments && (
        <div ref={threadRef} className="Thread">
          <div className="comments">
            {comments.map((comment) => (
              <ErrorBoundary key={comment._id} ErrorRenderer={BrokenComment}>
                <Comment comment={comment} thread={thread} />
              </ErrorBoundary>
            ))}
          </div>
        </div>
      )}
      <CommentActivity threadId={elementId} creatorId={getCreator(element)} hasComments={hasComments} />
      {(thread.isEditable || props.isDragPreview) && <CommentComposer thread={thread} hasComments={hasComments} />}
    </ElementSheet>
  );
}
