import { useEffect } from 'react';
import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { canReact } from '#common/permissions/permissionUtil.ts';
import { FriendlyTimestamp } from '../../components/datetime/FriendlyTimestamp.tsx';
import { saveActiveEditor } from '../../components/documentEditor/store/activeEditorActions.ts';
import { popupOpenSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getUserFromUserIdSelector } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { CommentActivityIndicator } from '../activity/CommentActivityIndicator.tsx';
import { useSaveBeforeLong } from '../drafts/useDraft.ts';
import { getMainEditorKey, getSpecificEditorId } from '../editing/elementEditorUtils.ts';
import { ElementReactionAddButton } from '../reactions/ElementReactionAddButton.tsx';
import { ElementReactions } from '../reactions/ElementReactions.tsx';
import { CommentLine } from './CommentLine.tsx';
import { CommentTools } from './CommentTools.tsx';
import { CommentEditor } from './commentEditor/CommentEditor.tsx';
import type { ThreadViewProps } from './commentViewTypes.ts';
import {
  deleteComment,
  keepCommentEdit,
  leaveAllCommentEdits,
  leaveCommentEdit,
  updateComment,
} from './store/commentActions.ts';
import { getLocalCommentInputText } from './store/commentsInputSelector.ts';
import { startEditingComment } from './store/localCommentActions.ts';

/** A posted comment. Its author can edit it in place. */
export function Comment({ comment, thread }: { comment: CommentRecord; thread: ThreadViewProps }) {
  const { _id } = comment;
  const { element, isSelected = false } = thread;
  const dispatch = useAppDispatch();
  const user = useAppSelector((state) => getUserFromUserIdSelector(state, comment));
  const isOwn = useAppSelector(getCurrentUserId) === comment.userId;
  const canEdit = isOwn && thread.isEditable;
  const localText = useAppSelector((state) => getLocalCommentInputText(state, { _id }));
  const reactions = comment.content?.reactions;
  const isReacting = useAppSelector(popupOpenSelector(`reaction-${_id}`));
  const mayReact = !!thread.elementEvents && canReact(thread.permissions);

  const editorKey = getMainEditorKey({ element });
  const editorId = getSpecificEditorId(_id, editorKey);
  const isEditing = thread.currentEditorId === editorId;

  useEffect(() => {
    if (!isEditing) return;
    const begin = () => dispatch(startEditingComment({ _id }));
    function handleLeave() {
      dispatch(leaveAllCommentEdits());
      // The leaving may be called off, and the edit goes on.
      begin();
    }
    begin();
    window.addEventListener('beforeunload', handleLeave);
    return () => {
      window.removeEventListener('beforeunload', handleLeave);
      dispatch(leaveCommentEdit({ _id }));
    };
  }, [isEditing, dispatch, _id]);

  const saving = useSaveBeforeLong(() => {
    if (isEditing) dispatch(saveActiveEditor());
  });

  function startEditing() {
    thread.selectThisElement?.();
    thread.startEditing?.({ editorId, editorKey });
  }

  function save(text: RichText) {
    dispatch(updateComment({ _id, text }));
    thread.stopEditing?.({ keepSelection: true });
  }

  function remove() {
    thread.stopEditing?.();
    dispatch(deleteComment({ _id }));
  }

  return (
    <CommentLine
      user={user}
      className={classNames('Comment', {
        updating: isEditing,
        'text-selectable': isSelected,
        'keep-tools-visible': isReacting,
      })}
      onDoubleClick={canEdit && !isEditing ? startEditing : undefined}
    >
      <div className="details-header title">
        <span className="user-name">{getDisplayName(user)}</span>
        <FriendlyTimestamp timestamp={comment.createdAt} showSuffix lessThanMinuteMessage="Just now" />
        {thread.elementEvents && <CommentActivityIndicator _id={_id} isSelected={isSelected} />}
        {mayReact && !isOwn && !reactions?.length && <ElementReactionAddButton elementId={_id} />}
        {canEdit && <CommentTools isUpdating={isEditing} onEdit={startEditing} onDelete={remove} />}
      </div>
      {/* In a selected thread, a drag over the text selects it. */}
      <div className="editor-container mousedown-handler" data-no-drag={isSelected || undefined}>
        <CommentEditor
          textContent={localText ?? comment.text}
          placeholder="Update your comment..."
          searchQuery={thread.filterQuery}
          isEditing={isEditing}
          saveContent={(text) => dispatch(keepCommentEdit({ _id, text }))}
          onSubmit={save}
          onActivity={() => saving.request()}
          onEmptyBackspace={remove}
        />
      </div>
      <ElementReactions elementId={_id} reactions={reactions} canReact={mayReact} />
    </CommentLine>
  );
}
