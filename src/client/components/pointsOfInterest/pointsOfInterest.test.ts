import { expect, it } from 'vitest';
import { buildElementMap, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { ElementActivityEntry } from '../../element/activity/elementActivityTypes.ts';
import { setElementFilter } from '../../element/elementFilter/elementFilterActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { getActivityPoints, PoiType } from './pointsOfInterest.ts';
import { getPointsOfInterest } from './poiSelector.ts';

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
  expect(points.map(({ holderId, data }) => `${holderId} ${data.count}`)).toEqual([
    'column 1',
    'thread 1',
    'shed 3',
    'alias 2',
  ]);
});

it('points to the list of every to-do that a search finds, however deep it is indented, and counts the matches', () => {
  const store = createBoardStore(
    { id: 'list', elementType: 'TASK_LIST', location: onCanvas('board', 0, 0) },
    {
      id: 'task',
      elementType: 'TASK',
      location: inList('list'),
      content: { textContent: 'Buy a pear tree, and pears' },
    },
    { id: 'inner', elementType: 'TASK', location: inList('task'), content: { textContent: 'Which pear?' } },
    { id: 'other', elementType: 'TASK', location: inList('list'), content: { textContent: 'Dig' } },
  );
  store.dispatch(setElementFilter({ query: 'pear' }));

  const points = getPointsOfInterest(store.getState(), PoiType.search);
  expect(points.map(({ id, holderId, data }) => `${id} ${holderId} ${data.count}`).sort()).toEqual([
    'inner list 1',
    'task list 2',
  ]);
});
