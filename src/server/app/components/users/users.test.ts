/*
 * Runs one service for all tests and asks it as a client would, over HTTP and over sockets. Three
 * accounts are signed up once and put on one board with different rights, and the expectations
 * follow from who shares that board with whom. Boards, views and the verified address are written
 * straight into the stores, then read back through the routes. The tests share this state and run
 * in order, so what one of them changes stays for those after it.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { AppInitResponse, CurrentUserResponse, HistoryResponse, UsersResponse } from '#common/api/usersApi.ts';
import type { TestAccount } from '#server/testing/apiClient.ts';
import { create } from '#server/testing/sharedBoard.ts';
import { makeNewId, startTestService, type TestService } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';

let service: TestService;
let ada: TestAccount;
let contact: TestAccount;
let stranger: TestAccount;
let shared: string;

beforeAll(async () => {
  service = await startTestService();
  [ada, contact, stranger] = await Promise.all([service.signUp(), service.signUp(), service.signUp()]);
  // The entry of -1 puts the stranger on the list without making a contact of them: the start of
  // the application later names ada alone to the contact.
  shared = service.seed.add('BOARD', ada.homeId, {
    acl: { [ada.userId]: 31, [contact.userId]: 15, [stranger.userId]: -1 },
  });
});
afterAll(() => service.close());

it('shows guests a name, contacts a verified address too, and nobody the root boards', async () => {
  // The unknown id goes along to show that it does not spoil the answer for the known one. Without
  // an asker the request comes from a guest.
  const viewOfAda = async (asker?: TestAccount) =>
    (await service.request<UsersResponse>(`users?ids=${ada.userId},unknown`, asker)).body.users[ada.userId];

  // The comparison is with the whole object, so any further field shown to guests fails here.
  expect(await viewOfAda()).toEqual({ _id: ada.userId, name: ada.user.name });
  expect(await viewOfAda(stranger)).not.toHaveProperty('email');
  expect(await viewOfAda(contact)).not.toHaveProperty('email');
  // The contact saw no address one line earlier with the same rights, so only this change can
  // bring it out.
  service.stores.users.update(ada.userId, { isEmailVerified: true });
  expect(await viewOfAda(contact)).toMatchObject({ email: ada.email, shareCount: 1, onlineStatus: 'DISCONNECTED' });
  expect(await viewOfAda(contact)).not.toHaveProperty('rootBoardId');
});

it('starts the application with the contacts and the reachable boards, trash left out', async () => {
  const { add, move } = service.seed;
  const column = add('COLUMN', shared);
  const child = add('BOARD', column);
  const alias = add('ALIAS', contact.homeId, { content: { linkTo: shared } });
  const trashed = add('BOARD', contact.homeId, { acl: { [contact.userId]: 31 } });
  add('BOARD', trashed, { acl: { [contact.userId]: 31 } });
  // The inner board has its own entry for the contact, yet it must vanish as well, because it lies
  // within the one that is moved to the trash.
  move(trashed, `${contact.homeId}-trash`, 'TRASH');

  const { elements, users } = (await service.request<AppInitResponse>('users/me/app-init?timezoneOffset=-60', contact))
    .body;
  // The root boards come along in the answer and are set aside here, which leaves only what was
  // added above.
  const ids = Object.values(elements).flatMap(({ _id, meta }) => (meta?.rootBoardType ? [] : [_id]));
  expect(ids.sort()).toEqual([shared, column, child, alias].sort());
  expect(Object.keys(users)).toEqual([ada.userId]);
  expect(service.stores.users.get(contact.userId)?.timezoneOffset).toBe(-60);
});

it('lists the boards that are still readable, newest view first', async () => {
  // The index is the time of the view. Ada's home, seen last at 4, is not readable for the contact
  // and must not use up one of the two places; then come the shared board, seen at 1 and 3, and
  // the contact's home, seen at 2. The view at 0 falls to the limit.
  const visits = [contact.user.archiveRootId ?? '', shared, contact.homeId, shared, ada.homeId];
  for (const [time, id] of visits.entries()) service.stores.history.recordView(contact.userId, id, time);

  const { history, elements } = (await service.request<HistoryResponse>('users/me/history?limit=2', contact)).body;
  expect(history).toMatchObject([{ elementId: shared, viewCount: 2 }, { elementId: contact.homeId }]);
  expect(Object.keys(elements)).toEqual([shared, contact.homeId]);
});

it('tells contacts of ten new names or pictures in a minute, and takes any number of settings', async () => {
  const [own, others] = await Promise.all(
    [ada, contact].map((person) => connectSocket(service.origin, person, [ada.userId])),
  );
  const change = async (changes: object) => (await own.send({ type: 'USER_UPDATE', changes })).status;
  // Settings and pictures take turns, so settings would be refused too if they counted towards the
  // limit. Pictures 11 and 12 get 429, and neither they nor the settings reach the contact.
  for (let count = 1; count <= 12; count++) {
    expect(await change({ settings: { count } })).toBe(200);
    expect(await change({ image: { original: `${count}` } })).toBe(count <= 10 ? 200 : 429);
  }
  // The end of somebody's earlier window may be told, too.
  expect((await others.take()).filter(({ type }) => type === 'USER_UPDATE')).toHaveLength(10);
  for (const { socket } of [own, others]) socket.close();
});

it('notes on which platforms somebody has made something', async () => {
  const { send, socket } = await connectSocket(service.origin, ada, [shared]);
  // The repeated platform is noted once. The unknown one is left out of the list, though the
  // element that names it is still accepted.
  for (const platform of ['iPhone web', 'iPhone web', 'Toaster'])
    expect(await send({ ...create(makeNewId(), shared), meta: { platform } })).toEqual({
      status: 200,
    });
  socket.close();
  const { user } = (await service.request<CurrentUserResponse>('users/me', ada)).body;
  expect(user.usedPlatforms).toEqual(['iPhone web']);
});
