import { describe, expect, it } from 'vitest';
import { unsavedRecords } from '#client/offline/unsaved/unsavedRecords.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { createThunkMiddleware } from '#client/store/thunkMiddleware.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { loadTestElements, updateElementAcl } from '#client/testing/elementActions.ts';
import { stateAfter } from '#client/testing/stateAfter.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { UndoNotice } from '#client/utils/undoRedo/undoRedoConstants.ts';
import { selectUndoNotice } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { commentsLoad, commentsUpdate } from '#common/comments/commentActions.ts';
import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { convertSimpleStringToTiptapContent as say } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { getCopyMark } from '#common/elements/utils/handWork.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { createAndEditElement } from '../../actions/elementEditActions.ts';
import { selectOnlyElements } from '../../selection/selectionActions.ts';
import { addComment, deleteComment, keepCommentEdit, leaveCommentEdit, updateComment } from './commentActions.ts';
import { toggleCollapseSelectedCommentThreads } from './commentCollapseActions.ts';
import { commentDraftMiddleware } from './commentDraftMiddleware.ts';
import { loadFetchedComments } from './commentLoadActions.ts';
import { getCommentDrafts, selectUnsavedCommentsOnCurrentBoardCount } from './commentsInputSelector.ts';
import { getAllComments, getComment, makeGetThreadCommentList } from './commentsSelector.ts';
import { preCommitComment, startEditingComment, stopEditingComment } from './localCommentActions.ts';

const threadId = 'thread';
const location = { parentId: 'board', section: 'CANVAS', position: { x: 0, y: 0 } } as const;
const reactions = [{ userId: 'bo', emojiCode: '2705', timestamp: 1 }];

const comment = (_id: string, fields?: Partial<CommentRecord>): CommentRecord => ({
  _id,
  threadId,
  userId: 'ada',
  text: say(_id),
  createdAt: 1,
  ...fields,
});

function createThreadStore(...elements: Parameters<typeof createBoardStore>) {
  const store = createBoardStore({ id: threadId, elementType: 'COMMENT_THREAD', location }, ...elements);
  const comments = { late: comment('late', { createdAt: 2 }), oak: comment('oak', { content: { reactions } }) };
  store.dispatch(commentsLoad({ comments }));
  return {
    ...store,
    words: () => makeGetThreadCommentList()(store.getState(), { threadId }).map(({ text }) => getEditorJsonText(text)),
    unsavedCount: () => selectUnsavedCommentsOnCurrentBoardCount(store.getState()),
  };
}

describe('undo', () => {
  it.each([
    ['a new comment', addComment({ threadId, text: say('new') }), ['oak', 'late', 'new']],
    ['an edit', updateComment({ _id: 'oak', text: say('pine') }), ['pine', 'late']],
    ['a deletion', deleteComment({ _id: 'oak' }), ['late']],
  ])('takes back and repeats %s', (_name, action, changed) => {
    const { dispatch, getState, words } = createThreadStore();
    dispatch(action);
    expect(words()).toEqual(changed);

    dispatch(undoAction());
    expect(words()).toEqual(['oak', 'late']);
    expect(getComment(getState(), { _id: 'oak' })?.content).toEqual({ reactions });

    dispatch(redoAction());
    expect(words()).toEqual(changed);
  });

  it.each([
    ['leaves a thread in which somebody else has answered', undefined, true],
    ['leaves a copy in which somebody has changed a comment', 'pine', true],
    ['removes a copy that only brought older comments', 'reply', false],
  ])('%s', (_name, copiedText, stays) => {
    const { dispatch, element } = createBoardStore();
    const id = dispatch(createAndEditElement({ elementType: 'COMMENT_THREAD', location }));
    const copyMark = copiedText && getCopyMark(id, [copiedText]);
    dispatch(commentsLoad({ comments: { reply: comment('reply', { threadId: id, userId: 'bo', copyMark }) } }));

    dispatch(undoAction());

    expect(!!element(id)).toBe(stays);
  });

  it('leaves a new comment to which somebody has reacted', () => {
    const { dispatch, getState, words } = createThreadStore();
    dispatch(addComment({ threadId, text: say('new') }));
    const added = Object.values(getAllComments(getState())).find(({ _id }) => !['oak', 'late'].includes(_id));
    dispatch({
      ...commentsUpdate({ _id: added?._id ?? '', threadId, contentUpdate: { changes: { reactions } } }),
      remote: true,
    });

    dispatch(undoAction());

    expect(words()).toContain('new');
    expect(selectUndoNotice(getState())).toBe(UndoNotice.OVERTAKEN);
  });

  it('opens a collapsed thread again together with its line', () => {
    const line = { id: 'line', elementType: 'LINE', location, content: { end: { elementId: threadId } } } as const;
    const { dispatch, element } = createThreadStore(line);
    const look = () => [
      element(threadId)?.getIn(['content', 'collapsed']),
      element('line')?.getIn(['location', 'section']),
    ];
    dispatch(selectOnlyElements({ ids: [threadId] }));

    dispatch(toggleCollapseSelectedCommentThreads(true));
    expect(look()).toEqual([true, 'TRASH']);
    dispatch(undoAction());
    expect(look()).toEqual([null, 'CANVAS']);

    dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_AND_FEEDBACK } }));
    dispatch(toggleCollapseSelectedCommentThreads(true));
    expect(look(), 'for a commenter').toEqual([true, 'CANVAS']);
  });
});

it.each([
  ['pine', 'pine'],
  [' ', 'oak'],
])('leaves an edit to %j, during which a reaction came, as %j', (typed, saved) => {
  const { dispatch, words } = createThreadStore();
  dispatch(startEditingComment({ _id: 'oak' }));
  dispatch(keepCommentEdit({ _id: 'oak', text: say(typed) }));
  dispatch(commentsUpdate({ _id: 'oak', threadId, contentUpdate: { changes: { reactions: [] } } }));

  dispatch(leaveCommentEdit({ _id: 'oak' }));

  expect(words()[0]).toBe(saved);
});

it('puts an answer below its question though this computer’s clock is slow', () => {
  const { dispatch, words } = createThreadStore();
  dispatch(commentsLoad({ comments: { question: comment('question', { createdAt: Date.now() + 30_000 }) } }));
  for (const text of ['first', 'second']) dispatch(addComment({ threadId, text: say(text) }));
  expect(words()).toEqual(['oak', 'late', 'question', 'first', 'second']);
});

const arrival = { userId: 'ada', newBoardId: 'home', previousBoardId: 'board' };

it.each([
  ['leaving the field', stopEditingComment({ _id: threadId }), 1],
  ['an edit of a posted comment', startEditingComment({ _id: 'oak' }), 1],
  ['somebody else’s comment', { type: 'COMMENTS_ADD', ...comment('reply'), remote: true }, 1],
  ['a new connection', userNavigate({ ...arrival, persist: false }), 1],
  ['going to a board', userNavigate({ ...arrival, persist: true }), 0],
  ['sending it', addComment({ threadId, text: say('draft') }), 0],
])('counts the unsaved drafts after %s', (_name, action, count) => {
  const { dispatch, unsavedCount } = createThreadStore();
  dispatch(preCommitComment({ _id: threadId, text: say('draft') }));
  dispatch(action as Parameters<typeof dispatch>[0]);
  expect(unsavedCount()).toBe(count);
});

it('discards drafts with the board that is left, but none whose thread was moved to another meanwhile', () => {
  const { dispatch, getState } = createAppStore(
    [createThunkMiddleware(), commentDraftMiddleware],
    stateAfter(
      loadTestElements(
        { id: 'board', elementType: 'BOARD', location: undefined },
        { id: 'shed', elementType: 'BOARD', location },
        { id: 'left', elementType: 'COMMENT_THREAD', location },
        { id: 'moved', elementType: 'COMMENT_THREAD', location: { ...location, parentId: 'shed' } },
      ),
    ),
  );
  for (const _id of ['left', 'moved']) dispatch(preCommitComment({ _id, text: say('draft') }));
  dispatch(userNavigate({ userId: 'ada', newBoardId: 'shed', previousBoardId: 'board', persist: true }));
  expect(getCommentDrafts(getState()).map(({ _id }) => _id)).toEqual(['moved']);
});

it('forgets what was being written in a thread that its author trashes, until they bring it back', () => {
  const { dispatch } = createAppStore(
    [createThunkMiddleware(), commentDraftMiddleware],
    stateAfter(
      loadTestElements(
        { id: 'board', elementType: 'BOARD', location: undefined },
        { id: threadId, elementType: 'COMMENT_THREAD', location },
      ),
    ),
  );
  const moveTo = (section: string, remote?: boolean) => ({
    type: ELEMENT_MOVE_MULTI,
    moves: [{ id: threadId, location: { parentId: 'board', section } }],
    remote,
  });
  const countDrafts = () => [...unsavedRecords.getChanges()].filter(([, record]) => record).length;

  dispatch(preCommitComment({ _id: threadId, text: say('draft') }));
  const before = countDrafts();
  const counts = [];
  const undo = createBatchAction({ actions: [moveTo('CANVAS')] });
  for (const action of [moveTo('TRASH'), undo, moveTo('TRASH', true)]) {
    dispatch(action);
    counts.push(countDrafts() - before);
  }
  expect(counts).toEqual([-1, 0, 0]);
});

it('keeps what happened to comments while their fetch was under way', () => {
  const [edited, deleted, gone] = ['edited', 'deleted', 'gone'].map((id) => comment(id));
  const held = { edited: comment('edited', { text: say('newer') }), gone, restored: comment('restored') };
  const answer = { comments: { edited, deleted, fresh: comment('fresh') }, removedCommentIds: ['gone', 'restored'] };

  expect(loadFetchedComments(answer, { edited, deleted, gone }, held)).toEqual(
    commentsLoad({ comments: { fresh: answer.comments.fresh }, removedIds: ['gone'] }),
  );
});
