import { type MouseEvent, useEffect } from 'react';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { saveActiveEditor } from '../../components/documentEditor/store/activeEditorActions.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { moveElementsToTrash } from '../actions/elementTrashActions.ts';
import { useSaveBeforeLong } from '../drafts/useDraft.ts';
import { getMainEditorId, getMainEditorKey } from '../editing/elementEditorUtils.ts';
import { CommentEditor, keepEditing } from './commentEditor/CommentEditor.tsx';
import { submitActiveComment } from './commentEditor/submitComment.ts';
import type { ThreadViewProps } from './commentViewTypes.ts';
import { addComment } from './store/commentActions.ts';
import {
  getHasUnsavedCommentInput,
  getLocalCommentInputIsEditing,
  getLocalCommentInputText,
} from './store/commentsInputSelector.ts';
import {
  cancelEditingComment,
  preCommitComment,
  startEditingComment,
  stopEditingComment,
} from './store/localCommentActions.ts';
import { useTypingPings } from './useTypingPings.ts';

/** The field for a thread's next comment, and the thread's main editor. What is not sent stays as a draft. */
export function CommentComposer({ thread, hasComments }: { thread: ThreadViewProps; hasComments: boolean }) {
  const { elementId: _id, element, currentBoardId } = thread;
  const dispatch = useAppDispatch();
  const draft = useAppSelector((state) => getLocalCommentInputText(state, { _id }));
  const isTyping = useAppSelector((state) => getLocalCommentInputIsEditing(state, { _id }));
  const hasText = useAppSelector((state) => getHasUnsavedCommentInput(state, { _id }));
  const pings = useTypingPings(_id);

  const editorId = getMainEditorId({ element });
  const isEditing = thread.currentEditorId === editorId;

  const saving = useSaveBeforeLong(() => {
    if (isEditing) dispatch(saveActiveEditor());
  });

  useEffect(() => {
    if (!isEditing) return;
    return () => {
      pings.stop();
      dispatch(stopEditingComment({ _id }));
    };
  }, [isEditing, pings, dispatch, _id]);

  // The field takes the first click, unlike a note.
  function handleClick(event: MouseEvent) {
    if (event.shiftKey || event.metaKey || event.ctrlKey) return;
    event.stopPropagation();
    if (isEditing) return;
    thread.selectThisElement?.();
    thread.startEditing?.({ editorId, editorKey: getMainEditorKey({ element }) });
  }

  function handleActivity(isEmpty: boolean) {
    saving.request();
    if (isEmpty) {
      pings.stop();
      dispatch(cancelEditingComment({ _id }));
    } else {
      pings.ping();
      if (!isTyping) dispatch(startEditingComment({ _id }));
    }
  }

  function handleSubmit(text: RichText) {
    dispatch(addComment({ threadId: _id, text }));
    pings.stop();
  }

  /** The button rests once the text is gone, and would lose the focus of whoever has pressed it by key. */
  function send({ currentTarget }: MouseEvent) {
    const field = currentTarget.closest('.CommentComposer')?.querySelector<HTMLElement>('[contenteditable="true"]');
    dispatch(submitActiveComment());
    field?.focus({ preventScroll: true });
  }

  const discardThread = () => dispatch(moveElementsToTrash({ currentBoardId, elementId: _id }));

  return (
    // biome-ignore lint/a11y: Return on the selected thread does the same
    <div
      className={classNames('CommentComposer', { writing: isEditing })}
      onClick={handleClick}
      onMouseDown={isEditing ? keepEditing : undefined}
    >
      <CommentEditor
        textContent={draft}
        placeholder={hasComments ? 'Reply' : 'Write a comment...'}
        isEditing={isEditing}
        saveContent={(text) => dispatch(preCommitComment({ _id, text }))}
        onSubmit={handleSubmit}
        onActivity={handleActivity}
        onEmptyBackspace={hasComments ? undefined : discardThread}
      />
      {isEditing && (
        <StyledButton
          className="CommentPostButton CommentTiptapPostButton primary thin"
          disabled={!hasText}
          onClickFn={send}
        >
          Send
        </StyledButton>
      )}
    </div>
  );
}
