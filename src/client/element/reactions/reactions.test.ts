import { expect, it } from 'vitest';
import { commentsLoad } from '#common/comments/commentActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { updateReaction } from './reactionActions.ts';
import { getReactionsOf } from './reactionSelector.ts';
import { getUniqueReactions, readReactions } from './reactionUtil.ts';

const by = (userId: string, emojiCode = '1F44D') => ({ userId, emojiCode, timestamp: 1 });
const location = { parentId: 'board', section: 'CANVAS', position: { x: 0, y: 0 } } as const;

function react(updateIds: string[]) {
  const { dispatch, getState } = createBoardStore(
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
  dispatch(updateReaction({ updateIds, emojiCode: '1F44D' }));
  return updateIds.map((id) => getReactionsOf(getState(), id).map(({ userId }) => userId));
}

it.each([
  ['adds to all when none has it', ['bare', 'theirs'], [['ada'], ['bo', 'ada']]],
  ['only removes when one has it', ['bare', 'mine'], [[], ['bo']]],
  ['keeps the lists of comments apart', ['cm_a', 'cm_b', 'cm_gone'], [['bo', 'ada'], ['ada'], []]],
])('a toggle %s', (_name, ids, userIds) => {
  expect(react(ids)).toEqual(userIds);
});

it('groups by emoji, and leaves out what cannot be drawn', () => {
  const stored = [by('a'), null, by('b', 'FFFFFF'), by('b', '__proto__'), by('b', '2705'), by('c')];
  expect(getUniqueReactions(readReactions(stored))).toEqual([
    { emojiCode: '2705', userIds: ['b'] },
    { emojiCode: '1F44D', userIds: ['a', 'c'] },
  ]);
});
