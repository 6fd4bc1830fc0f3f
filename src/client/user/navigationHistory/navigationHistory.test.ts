import { expect, it } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { applyActions, stateAfter } from '../../testing/stateAfter.ts';
import {
  asyncResourceFetchError,
  fetchedAsyncResource,
} from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { setCurrentUser } from '../currentUserActions.ts';
import {
  getBoardIdAfterFailure,
  getPreviousViewedBoardId,
  getSortedViewableViewedBoardIds,
  getSortedViewedBoardIds,
} from './navigationHistorySelector.ts';

const visit = (previousBoardId: string | null, boardId: string) => [
  currentBoardIdSet({ boardId }),
  { ...userNavigate({ userId: 'ann', previousBoardId, newBoardId: boardId, persist: true }), timestamp: 1000 },
];

const onB = stateAfter(setCurrentUser({ _id: 'ann', rootBoardId: 'home' }), ...visit('a', 'b'));

it('knows the board before the current one', () => {
  expect(getPreviousViewedBoardId(stateAfter(...visit(null, 'a')))).toBeNull();
  expect(getPreviousViewedBoardId(onB)).toBe('a');
  expect(getPreviousViewedBoardId(applyActions(onB, currentBoardIdSet({ boardId: 'c' })))).toBe('b');
});

it('takes the times of the stored history', () => {
  const history = [
    { elementId: 'b', lastView: 500 },
    { elementId: 'c', lastView: 700 },
  ];
  const state = applyActions(onB, fetchedAsyncResource('history', undefined, { data: { history } }));
  expect(getSortedViewedBoardIds(state)).toEqual(['a', 'c', 'b']);
});

it('does not offer a board inside a trashed one', () => {
  const trashed = loadTestElements(
    { id: 'outer', location: buildTrashLocation({ currentBoardId: 'home', addedDate: 1 }) },
    { id: 'a', location: onCanvas('outer') },
  );
  expect(getSortedViewableViewedBoardIds(applyActions(onB, trashed))).toEqual(['b']);
});

it('leads home instead of from one failed board to another', () => {
  const fail = (id: string) => asyncResourceFetchError('boards', [{ id }], 1, [id]);

  expect(getBoardIdAfterFailure(applyActions(onB, fail('b')))).toBe('a');
  expect(getBoardIdAfterFailure(applyActions(onB, fail('b'), ...visit('b', 'a'), fail('a')))).toBe('home');
});
