/*
 * Asks the GET routes for their status as a guest and as a signed-in user, then makes the database
 * refuse writes and expects the same answers. An edit over a socket has to fail with 507 in that
 * time and succeed once writing is allowed again. The steps share one service and one mocked
 * clock, so their order matters.
 */
import { expect, vi } from 'vitest';
import { CLEAR_SESSION_ROUTE, REQUEST_VERIFICATION_ROUTE } from '#common/api/authApi.ts';
import { CURRENT_USER_ROUTE, type CurrentUserResponse } from '#common/api/usersApi.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
import { ROUTES } from './app/routes.ts';
import { it, update } from './testing/sharedBoard.ts';
import { connectSocket } from './testing/testSocket.ts';

/**
 * Paths under `admin/` are left out by their beginning, the other two only by their whole path. A
 * GET route that is added to ROUTES is tested without further ado unless it matches here.
 */
const WRITING_ROUTES = new RegExp(`^admin/|^${CLEAR_SESSION_ROUTE}$|^${REQUEST_VERIFICATION_ROUTE}$`);

it('lets everybody read while nothing can be written, and gives no client id twice after that', async ({ scene }) => {
  const { ann, boardId, noteId, request, seed, stores, origin } = scene;
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { id: permissionId } = seed.publish(boardId);
  const { token: linkToken } = (await request<{ token: string }>(`permissions/token/${permissionId}`)).body;
  const query = new URLSearchParams({
    ids: boardId,
    tokens: linkToken,
    query: 'shared',
    deviceId: 'a',
    timezoneOffset: '7',
  });
  const paths = ROUTES.filter(({ method, path }) => method === 'GET' && !WRITING_ROUTES.test(path)).map(({ path }) =>
    path.replace(/:boardId|:id/, boardId).replace(':permissionId', permissionId),
  );
  // The path and the kind of reader stand in the result, so a failed comparison names the route. A
  // redirect counts with its own status and is not followed.
  async function read(path: string, headers?: { Authorization: string }) {
    const { status } = await fetch(`${origin}/api/${path}?${query}`, { headers, redirect: 'manual' });
    return `${path} ${headers ? 'user' : 'guest'} ${status}`;
  }
  const readAll = () =>
    Promise.all(paths.flatMap((path) => [read(path), read(path, { Authorization: `Bearer ${ann.token}` })]));
  const getClientId = async () => (await request<CurrentUserResponse>(CURRENT_USER_ROUTE, ann)).body.user.clientId;
  const before = await readAll();
  const clientIds = [await getClientId()];

  // What is noted in passing is due again.
  const { now } = Date;
  // The real `now` was taken out beforehand, or the mock would call itself without end.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + HOUR);
  stores.db.get('PRAGMA query_only = ON');
  expect(await readAll()).toEqual(before);
  const window = await connectSocket(origin, ann, [boardId]);
  const navigation = { type: USER_NAVIGATE, newBoardId: boardId, persist: true, emissionId: 'a' };
  expect(await window.send(navigation)).toEqual({ status: 200 });
  expect(await window.send(update(noteId, { title: 'x' }))).toMatchObject({ status: 507 });
  clientIds.push(await getClientId(), await getClientId());

  stores.db.get('PRAGMA query_only = OFF');
  clientIds.push(await getClientId());
  // One id from before, two from the read-only time and one from after: any repeat leaves fewer
  // than 4.
  expect(new Set(clientIds).size).toBe(4);
  expect(await window.send(update(noteId, { title: 'x' }))).toEqual({ status: 200 });
  window.socket.close();
  await getClientId();
  // One line, however many windows and however much work of its own the service has.
  expect(log.mock.calls).toEqual([['Nothing can be saved: attempt to write a readonly database']]);
  expect(warn.mock.calls).toEqual([['All can be saved again.']]);
  vi.restoreAllMocks();
}, 60_000);
