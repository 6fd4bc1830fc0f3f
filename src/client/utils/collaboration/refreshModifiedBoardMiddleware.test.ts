import { expect, it, vi } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { refreshBoard } from '../../element/board/boardService.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { fetchedAsyncResource, fetchingAsyncResource } from '../services/http/asyncResource/asyncResourceActions.ts';
import { socketConnect, socketDisconnect } from '../socket/socketActions.ts';
import { refreshModifiedBoardMiddleware } from './refreshModifiedBoardMiddleware.ts';

vi.mock('../../element/board/boardService.ts', () => ({ refreshBoard: vi.fn(() => async () => {}) }));

const fetchedAt = (fetchedTime: number) => fetchedAsyncResource('boards', ['board'], { fetchedTime });
const outage = [socketDisconnect(2000), socketConnect(2500)];

it.each<[string, boolean, Action[]]>([
  ['fetched before an outage', true, [fetchedAt(1000), ...outage]],
  ['fetched after it', false, [...outage, fetchedAt(3000)]],
  ['being fetched', false, [fetchedAt(1000), ...outage, fetchingAsyncResource('boards', ['board'])]],
  ['never fetched', false, outage],
  ['without any outage', false, [socketConnect(500), fetchedAt(1000)]],
  ['during the outage', false, [fetchedAt(1000), socketDisconnect(2000)]],
])('entering a board %s refreshes it: %s', (_name, isRefreshed, actions) => {
  vi.mocked(refreshBoard).mockClear();
  const store = createAppStore([createThunkMiddleware(), refreshModifiedBoardMiddleware], stateAfter(...actions));
  store.dispatch(currentBoardIdSet({ boardId: 'board' }));

  expect(vi.mocked(refreshBoard).mock.calls).toEqual(isRefreshed ? [[{ boardId: 'board', loadAncestors: true }]] : []);
});
