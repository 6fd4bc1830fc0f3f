/*
 * Runs `asyncResource` against a real app store and checks the fetch state that the selector then
 * returns. Each test gets its own store from `setUp`, sends requests or plain actions through it
 * and reads single entities back. The clock is fake and starts at `START`, so that fetch times and
 * expiries can be compared exactly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { REGISTER_SUCCESS } from '#client/auth/authConstants.ts';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { logger } from '#client/logger/logger.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { createThunkMiddleware } from '#client/store/thunkMiddleware.ts';
import { TRASH_CLEAR_COMPLETE } from '#client/workspace/toolbar/trash/trashConstants.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { ELEMENT_CREATE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { asyncResource, type FetchFn } from './asyncResource.ts';
import { markAsyncResourceAsStale } from './asyncResourceActions.ts';
import { type AsyncResourceType, DEFAULT_ASYNC_RESOURCE_EXPIRY } from './asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from './asyncResourceSelector.ts';

const START = 1000;

function setUp() {
  // The empty object is enough for the middleware here, because the thunk of `asyncResource` uses
  // only `dispatch` and `getState`.
  const { dispatch, getState } = createAppStore([createThunkMiddleware({} as never)]);
  return {
    dispatch,
    entity: (kind: AsyncResourceType, id?: string) => getAsyncResourceEntityState(getState(), kind, id),
    // The default answer is no HTTP response and names no errors, so all ids asked for are
    // recorded as fetched, with the start of the request as their time.
    request: (kind: AsyncResourceType, ids?: string[], fetchFn: FetchFn = async () => ({}), force = false) =>
      dispatch(asyncResource(kind, ids, force)(fetchFn)),
  };
}

beforeEach(() => {
  vi.useFakeTimers({ now: START });
  vi.spyOn(logger, 'error').mockReturnValue();
});
afterEach(() => vi.useRealTimers());

it('asks only for what is neither in flight nor fresh, unless forced', async () => {
  const { request } = setUp();
  const asked: string[][] = [];
  const fetchFn: FetchFn = async (ids) => asked.push(ids);

  // The first request marks `a` as in flight before it first awaits, so the second finds only `b`
  // due.
  await Promise.all([request('users', ['a'], fetchFn), request('users', ['a', 'b'], fetchFn)]);
  // This is the very millisecond of expiry, at which both ids still count as fresh, so the
  // unforced request asks for nothing.
  vi.setSystemTime(START + DEFAULT_ASYNC_RESOURCE_EXPIRY);
  await request('users', ['a', 'b'], fetchFn);
  await request('users', ['b'], fetchFn, true);
  // One millisecond later `a` has expired, while the forced request has just given `b` a new
  // expiry: only `a` is asked for.
  vi.advanceTimersByTime(1);
  await request('users', ['a', 'b'], fetchFn);

  expect(asked).toEqual([['a'], ['b'], ['b'], ['a']]);
});

// The request starts at 1000 and is answered at 5000. Without headers the data are dated to the
// start, but the expiry counts from the arrival. The expiry header is a duration from the arrival
// as well: 5000 + 60000 = 65000.
it.each([
  [{}, START, 5000 + DEFAULT_ASYNC_RESOURCE_EXPIRY],
  [{ 'quorvine-com-data-fetched-time': '3000', 'quorvine-com-data-expiry': '60000' }, 3000, 65_000],
])('takes the times of a slow answer with the headers %j', async (headers, fetchedTime, expiry) => {
  const { request, entity } = setUp();
  await request('history', undefined, async () => {
    vi.setSystemTime(5000);
    return { data: {}, status: 200, statusText: '', headers, config: {}, request: {} };
  });
  expect(entity('history')).toMatchObject({ fetched: true, fetchedTime, expiry });
});

it("records a failure with the service's code and without the request, until the board is entered again", async () => {
  const { request, entity, dispatch } = setUp();
  // The request's `config` inside the response holds a token, which must not end up in the store
  // with the error.
  const failure = {
    response: { status: 403, data: { error: { code: 'BOARD_ACCESS_DENIED' } }, config: { token: 'secret' } },
  };
  // The caller gets the very same failure object, although it is also recorded in the state.
  await expect(request('boards', ['a'], () => Promise.reject(failure))).rejects.toBe(failure);

  const failed = { hasError: true, fetching: false, errorCount: 1, error: { id: 'a', code: 'BOARD_ACCESS_DENIED' } };
  expect(entity('boards', 'a')).toMatchObject(failed);
  // A board's failure is recorded under `elements` too.
  expect(entity('elements', 'a')).toMatchObject(failed);
  expect(JSON.stringify(entity('boards', 'a'))).not.toContain('secret');

  dispatch(currentBoardIdSet({ boardId: 'a' }));
  expect(entity('boards', 'a')).toMatchObject({ status: 'NOT_FETCHED', hasError: false, errorCount: 0 });
});

it('keeps what it holds of a board when a refresh fails for want of a connection, also once it is entered again', async () => {
  const { request, entity, dispatch } = setUp();
  await request('boards', ['a']);
  vi.setSystemTime(5000);
  // This error has no response, unlike the 403 above. It is no answer about the board, so the
  // earlier fetch goes on counting. The request is forced because the board may still be fresh.
  await expect(request('boards', ['a'], () => Promise.reject(new Error('Network Error')), true)).rejects.toThrow();
  dispatch(currentBoardIdSet({ boardId: 'a' }));
  expect(entity('boards', 'a')).toMatchObject({ fetched: true, hasError: false });
});

it('forgets a request that was under way at sign-out', async () => {
  const { request, entity, dispatch } = setUp();
  // Not awaited, so that the sign-out falls between the fetching mark and the answer. It removes
  // the entity, by which the request knows that it is abandoned; recording the answer would bring
  // `a` back.
  const pending = request('users', ['a']);
  dispatch({ type: LOGOUT, force: true });
  await pending;
  expect(entity('users', 'a')).toBeUndefined();
});

it('asks anew for the people whom a guest has met, once that guest has signed up', async () => {
  const { request, entity, dispatch } = setUp();
  await request('users', ['a']);
  await request('boards', ['b']);
  dispatch({ type: REGISTER_SUCCESS });
  // Signing up clears the users but leaves the boards as they were.
  expect([entity('users', 'a')?.fetched, entity('boards', 'b')?.fetched]).toEqual([undefined, true]);
});

it("keeps a followed board current, and a stale board's own record fetched", async () => {
  const { request, entity, dispatch } = setUp();
  await request('boards', ['a']);
  vi.setSystemTime(2000);
  // The move lifts the fetch time of the destination from 1000 to 2000. The source was never
  // fetched and must not gain an entry, or it would pass for loaded.
  dispatch({ type: ELEMENT_MOVE_MULTI, moves: [], activity: { sourceBoardId: 'unfetched', destinationBoardId: 'a' } });
  // Only the board's contents turn stale; the entry under `elements` keeps its status.
  dispatch(markAsyncResourceAsStale('boards', ['a']));

  expect(entity('boards', 'a')).toMatchObject({ fetchedTime: 2000, status: 'STALE' });
  expect(entity('elements', 'a')?.status).toBe('FETCHED');
  expect(entity('boards', 'unfetched')).toBeUndefined();
});

// The contents count as fetched only for a board created locally with `markAsFetched`; each other
// row breaks one of these conditions. The element itself counts as fetched in all four.
it.each([
  [{ elementType: 'BOARD', markAsFetched: true }, true],
  [{ elementType: 'BOARD', markAsFetched: true, remote: true }, undefined],
  [{ elementType: 'BOARD' }, undefined],
  [{ elementType: 'CARD', markAsFetched: true }, undefined],
])('after the creation %j the contents count as fetched: %s', (fields, fetched) => {
  const { entity, dispatch } = setUp();
  dispatch({ type: ELEMENT_CREATE, id: 'a', ...fields });
  expect(entity('boards', 'a')?.fetched).toBe(fetched);
  expect(entity('elements', 'a')?.fetched).toBe(true);
});

it('keeps the paging marks of the trash', async () => {
  const { request, entity, dispatch } = setUp();
  await request('trash', ['PERSONAL'], async () => ({ hasMore: true, hasOlderTrash: true, earliestTimestamp: 9 }));
  await request(
    'trash',
    ['PERSONAL'],
    async () => ({ hasMore: true, hasOlderTrash: false, earliestTimestamp: 5 }),
    true,
  );
  // The second answer is merged into the first: `earliestTimestamp` moves from 9 to 5, but
  // `hasOlderTrash` stays true although that answer said false.
  expect(entity('trash', 'PERSONAL')?.meta).toEqual({ hasMore: true, hasOlderTrash: true, earliestTimestamp: 5 });

  dispatch({ type: TRASH_CLEAR_COMPLETE });
  // An emptied trash still counts as fetched, with nothing more to load.
  expect(entity('trash', 'PERSONAL')).toMatchObject({ fetched: true, meta: { hasMore: false, clearing: false } });
});
