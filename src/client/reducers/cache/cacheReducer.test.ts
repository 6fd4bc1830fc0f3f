/*
 * Runs actions through whole root states and reads the cache slices back through their selectors.
 * The first group checks which container ids get a mark and that a repeated change gives a new
 * map; the last test follows the counts through merging and purging.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { ELEMENT_MOVE_MULTI, ELEMENT_SET_TYPE } from '#common/elements/elementConstants.ts';
import { ELEMENTS_PURGE } from '#common/elements/elementsConstants.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { applyActions, stateAfter } from '../../testing/stateAfter.ts';
import { SELECTORS_CACHE_UPDATE } from './cacheConstants.ts';
import { getDeepChildrenModCache, getSelectorsCacheElementCountsMap } from './cacheSelector.ts';

describe('the marks of changed containers', () => {
  afterEach(() => vi.useRealTimers());

  // The element starts on canvas A in each case, so only the target decides which marks appear.
  const move = (location: object) => ({
    type: ELEMENT_MOVE_MULTI,
    moves: [{ id: 'a', from: onCanvas('A'), location }],
  });

  it.each([
    ['a load', loadTestElements({ id: 'a', location: onCanvas('A') }), ['A']],
    ['a load of a root board', loadTestElements({ id: 'root', location: undefined }), []],
    ['a move to another board', move(onCanvas('B')), ['A', 'B']],
    ['a move within a board', move(inList('A')), []],
    ['a change into a container', { type: ELEMENT_SET_TYPE, id: 'a', elementType: 'BOARD' }, ['a']],
    ['a change into a link', { type: ELEMENT_SET_TYPE, id: 'a', elementType: 'LINK' }, []],
    ['a purge', { type: ELEMENTS_PURGE, boardIds: ['A'], elementIds: [] }, ['A']],
  ])('follow %s', (_, action, ids) => {
    // Sorted because a move marks its target before its source, here B before A.
    expect([...getDeepChildrenModCache(stateAfter(action)).keys()].sort()).toEqual(ids);
  });

  it('tell two changes within one millisecond apart', () => {
    // With the clock standing still, the second move must get a mark one higher than the first.
    // Equal marks would leave the map identical.
    vi.useFakeTimers();
    const first = stateAfter(move(onCanvas('B')));
    expect(getDeepChildrenModCache(applyActions(first, move(onCanvas('B'))))).not.toBe(getDeepChildrenModCache(first));
  });
});

// X loses its CARD count because an update replaces a container's entry whole. The update without
// a map changes nothing, and the purge removes only Y.
it("keeps the worker's counts of a container until they are replaced or purged", () => {
  const counts = (elementCountsMap?: object) => ({ type: SELECTORS_CACHE_UPDATE, data: { elementCountsMap } });
  const state = stateAfter(
    counts({ X: { CARD: 1 }, Y: { CARD: 2 }, Z: { CARD: 3 } }),
    counts({ X: { LINK: 4 } }),
    counts(),
    { type: ELEMENTS_PURGE, boardIds: [], elementIds: ['Y'] },
  );
  expect(getSelectorsCacheElementCountsMap(state)).toEqual({ X: { LINK: 4 }, Z: { CARD: 3 } });
});
