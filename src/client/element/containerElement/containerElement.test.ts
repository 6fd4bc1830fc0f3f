import { expect, it } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { SELECTORS_CACHE_UPDATE } from '../../reducers/cache/cacheConstants.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { cachedAsyncResource } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { makeContainerElementChildrenTypesSelector } from './containerElementSelector.ts';
import { getChildrenDescription } from './containerElementUtil.ts';

it.each([
  [undefined, ''],
  [{ board: 0 }, '0 cards'],
  [{ card: 5, board: 2 }, '2 boards, 5 cards'],
  [{ document: 1, card: 1 }, '1 card, 1 document'],
  [{ board: 1, card: 3, file: 2, document: 4 }, '1 board, 3 cards, 2 files, 4 docs'],
])('describes %j as "%s"', (childrenTypes, text) => {
  expect(getChildrenDescription(childrenTypes)).toBe(text);
});

function setUp() {
  const element = (id: string, elementType: ElementType, location: QVElement['location']) => ({
    id,
    elementType,
    location,
  });
  const store = createBoardStore(
    element('plan', 'BOARD', onCanvas('board')),
    { ...element('alias', 'ALIAS', onCanvas('board')), content: { linkTo: 'plan' } },
    element('inner', 'BOARD', onCanvas('plan')),
    element('inner note', 'CARD', onCanvas('inner')),
    element('column', 'COLUMN', onCanvas('plan')),
    element('list', 'TASK_LIST', inList('column')),
    element('task', 'TASK', inList('list')),
    element('note', 'CARD', inList('plan')),
  );
  const getCounts = makeContainerElementChildrenTypesSelector();
  const describe = (id: string) => getChildrenDescription(getCounts(store.getState(), { element: store.element(id) }));
  return { store, describe };
}

it.each([
  ['plan', '1 board, 2 cards'],
  ['alias', '1 board, 2 cards'],
  ['column', '1 card'],
])('counts in %s: %s', (id, text) => {
  expect(setUp().describe(id)).toBe(text);
});

it("takes the local database's counts once a board's contents have left the store", () => {
  const { store, describe } = setUp();
  const data = { elementCountsMap: { plan: { ALIAS: 1, BOARD: 1, CARD: 7, TASK: 3 } } };
  store.dispatch({ type: SELECTORS_CACHE_UPDATE, data } as { type: string });
  expect(describe('plan')).toBe('1 board, 2 cards');

  store.dispatch(cachedAsyncResource('boards', ['plan']));
  expect(describe('plan')).toBe('2 boards, 7 cards');
});
