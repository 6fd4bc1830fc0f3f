import { useState } from 'react';
import { getCreator } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getDuplicateLoading, getDuplicateOriginalIdSelector } from '../duplicate/elementDuplicateSelector.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import { Comment } from './Comment.tsx';
import { CommentActivity } from './CommentActivity.tsx';
import { CommentComposer } from './CommentComposer.tsx';
import type { ThreadViewProps } from './commentViewTypes.ts';
import { makeGetThreadCommentList } from './store/commentsSelector.ts';
import './CommentThread.scss';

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

  return (
    <ElementSheet {...props} baseClass={classNames('CommentThread', { 'has-comments': hasComments })}>
      {hasComments && (
        <div className="Thread">
          {comments.map((comment) => (
            <Comment key={comment._id} comment={comment} thread={thread} />
          ))}
        </div>
      )}
      <CommentActivity threadId={elementId} creatorId={getCreator(element)} hasComments={hasComments} />
      {(thread.isEditable || props.isDragPreview) && <CommentComposer thread={thread} hasComments={hasComments} />}
    </ElementSheet>
  );
}
