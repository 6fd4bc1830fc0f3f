import { expect, it } from 'vitest';
import { commentsLoad, commentsUpdate } from '#common/comments/commentActions.ts';
import { isCommentId } from '#common/comments/commentModelUtil.ts';
import { getContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { updateReaction } from './reactionActions.ts';
import { getReactionsOf } from './reactionSelector.ts';
import { getUniqueReactions, readReactions } from './reactionUtil.ts';

const by = (userId: string, emojiCode = '1F44D') => ({ userId, emojiCode, timestamp: 1 });
const location = { parentId: 'board', section: 'CANVAS', position: { x: 0, y: 0 } } as const;

function setUp() {
  const { dispatch, getState, element } = createBoardStore(
    { id: 'bare', elementType: 'CARD', location },
    { id: 'theirs', elementType: 'CARD', location, content: { reactions: [by('bo')] } },
    { id: 'mine', elementType: 'CARD', location, content: { reactions: [by('ada'), by('bo')] } },
    { id: 'thread', elementType: 'COMMENT_THREAD', location },
  );
  const comment = { threadId: 'thread', userId: 'bo', text: {}, createdAt: 1 };
  const comments = {
    cm_a: { ...comment, _id: 'cm_a', content: { reactions: [by('bo')] } },
    cm_b: { ...comment, _id: 'cm_b' },
  };
  dispatch(commentsLoad({ comments }));
  const getReacting = (id: string) => getReactionsOf(getState(), id).map(({ userId }) => userId);

  function join(id: string, userId: string) {
    const changes = { reactions: [...getReactionsOf(getState(), id), by(userId)] };
    const action = isCommentId(id)
      ? commentsUpdate({ _id: id, threadId: 'thread', contentUpdate: { changes } })
      : updateElement({ id, changes });
    dispatch({ ...action, remote: true });
  }
  return { dispatch, getReacting, join, getWidth: () => getContent(element('bare'))?.width };
}

it.each([
  ['adds to all when none has it', ['bare', 'theirs'], [['ada'], ['bo', 'ada']]],
  ['only removes when one has it', ['bare', 'mine'], [[], ['bo']]],
  ['keeps the lists of comments apart', ['cm_a', 'cm_b', 'cm_gone'], [['bo', 'ada'], ['ada'], []]],
])('a toggle %s', (_name, ids, userIds) => {
  const { dispatch, getReacting } = setUp();
  dispatch(updateReaction({ updateIds: ids, emojiCode: '1F44D' }));
  expect(ids.map(getReacting)).toEqual(userIds);
});

it.each(['theirs', 'cm_a'])(
  'an undo takes back this user’s reaction on %s alone, though others have joined it',
  (id) => {
    const { dispatch, getReacting, join, getWidth } = setUp();
    dispatch(updateElement({ id: 'bare', changes: { width: 9 } }));
    dispatch(updateReaction({ updateIds: [id], emojiCode: '1F44D' }));
    join(id, 'cy');
    expect(getReacting(id)).toEqual(['bo', 'ada', 'cy']);

    dispatch(undoAction());
    expect([getReacting(id), getWidth()]).toEqual([['bo', 'cy'], 9]);
    dispatch(redoAction());
    expect([getReacting(id), getWidth()]).toEqual([['bo', 'cy', 'ada'], 9]);
  },
);

it('groups by emoji, and leaves out what cannot be drawn', () => {
  const stored = [by('a'), null, by('b', 'FFFFFF'), by('b', '__proto__'), by('b', '2705'), by('c')];
  expect(getUniqueReactions(readReactions(stored))).toEqual([
    { emojiCode: '2705', userIds: ['b'] },
    { emojiCode: '1F44D', userIds: ['a', 'c'] },
  ]);
});
