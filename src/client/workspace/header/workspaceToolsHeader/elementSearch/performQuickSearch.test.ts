import { expect, it } from 'vitest';
import { loadElements } from '#client/element/actions/elementLoadActions.ts';
import { boardSummariesLoad } from '#client/element/board/summary/boardSummariesActions.ts';
import { stateAfter } from '#client/testing/stateAfter.ts';
import { RootBoardType } from '#common/boards/boardConstants.ts';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import { buildBoardSummaries } from '#common/elements/utils/boardSummaryUtils.ts';
import { addServiceHits, findBoardsByTitle, performQuickSearch } from './performQuickSearch.ts';

const hit = (id: string, boardId: string, score = 1) => ({ id, boardId, score });

it('ranks titles by where the match stands, then by the last visit', () => {
  const summaries = ['Tall ferns', 'Ferns', 'Moss', 'Fernery'].map((title) => ({ id: title, title, color: null }));
  expect(findBoardsByTitle(summaries, /fern/i, ['Tall ferns', 'Fernery'])).toEqual(['Fernery', 'Ferns', 'Tall ferns']);
});

it('lists the home, but none of the roots that only hold boards', () => {
  const roots = Object.values(RootBoardType).map((rootBoardType) =>
    buildElement({ id: rootBoardType, elementType: 'BOARD', content: { title: 'Root' }, meta: { rootBoardType } }),
  );
  const state = stateAfter(loadElements(roots), boardSummariesLoad(buildBoardSummaries(roots)));
  expect(performQuickSearch(state, 't:board').map(({ id }) => id)).toEqual(['WORKSPACE']);
});

it('adds the hits of the service below the rows on show, and trusts the window about the current board', () => {
  const local = [
    { id: 'here', matchElementIds: ['fresh'], resultType: 'CURRENT_BOARD' as const },
    { id: 'shed', matchElementIds: [] },
  ];
  const hits = [hit('a', 'pond', 3), hit('stale', 'here'), hit('b', 'bed', 2), hit('c', 'bed', 2), hit('d', 'shed')];

  expect(addServiceHits(local, hits).map(({ id, matchElementIds }) => [id, ...matchElementIds])).toEqual([
    ['here', 'fresh'],
    ['shed', 'd'],
    ['bed', 'b', 'c'],
    ['pond', 'a'],
  ]);
});

it.each([
  [15, 10],
  [199, 10],
  [250, 20],
])('of %i boards with a hit each, lists %i', (length, listed) => {
  const hits = Array.from({ length }, (_, index) => hit(`note${index}`, `board${index}`));
  expect(addServiceHits([], hits)).toHaveLength(listed);
});
