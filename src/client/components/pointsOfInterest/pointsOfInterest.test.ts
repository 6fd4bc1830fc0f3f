import { expect, it } from 'vitest';
import { buildElementMap, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { ElementActivityEntry } from '../../element/activity/elementActivityTypes.ts';
import { getActivityPoints } from './pointsOfInterest.ts';

const news: ElementActivityEntry = { type: 'UPDATE', actorIds: [], timestamp: 1, notificationIds: [] };

it('makes one point for each mark that the board shows, and counts nothing twice', () => {
  const elements = buildElementMap(
    { id: 'board', elementType: 'BOARD', location: onCanvas('home') },
    { id: 'column', elementType: 'COLUMN' },
    { id: 'listed', location: inList('column') },
    { id: 'thread', elementType: 'COMMENT_THREAD' },
    { id: 'shed', elementType: 'BOARD' },
    { id: 'inShed', location: onCanvas('shed') },
    { id: 'alias', elementType: 'ALIAS' },
  );
  const points = getActivityPoints(
    { elements, boardId: 'board' },
    {
      ofElements: { listed: news, reply: news, shed: news, inShed: news, unloaded: news },
      ofBoards: { board: news, shed: { ...news, changeCount: 3 }, pond: { ...news, changeCount: 2 } },
      aliasIds: { pond: ['alias'] },
      comments: {
        reply: { _id: 'reply', threadId: 'thread', userId: 'bo', text: { type: 'doc', content: [] }, createdAt: 1 },
      },
    },
  );
  expect(points.map(({ holderId, count }) => `${holderId} ${count}`)).toEqual([
    'column 1',
    'thread 1',
    'shed 3',
    'alias 2',
  ]);
});
