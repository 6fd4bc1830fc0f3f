import fastify from 'fastify';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { AdminElement, AdminUser, SharedBoard } from '#common/api/adminApi.ts';
import type { ContentReport } from '#common/api/contentReportsApi.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import type { TestAccount } from '../../../testing/apiClient.ts';
import { startTestService, type TestService } from '../../../testing/testService.ts';
import { ROUTES } from '../../routes.ts';
import { saveAddressRule, turnAwayBannedAddresses } from './addressRules.ts';

let service: TestService;
let staff: TestAccount;

beforeAll(async () => {
  service = await startTestService();
  staff = await service.signUp();
  service.stores.users.update(staff.userId, { role: 'STAFF' });
});
afterAll(() => service.close());

const asStaff = <Body>(method: string, route: string, body?: unknown) =>
  service.request<Body>(`admin/${route}`, { token: staff.token, method, body });

const getOwnRecord = ({ token }: TestAccount) => service.request<{ user: AdminUser }>('users/me', { token });

it('keeps guests and ordinary users out of every staff route', async () => {
  const { token } = await service.signUp();
  const routes = ROUTES.filter(({ path }) => path.startsWith('admin/'));
  expect(routes).not.toHaveLength(0);

  for (const { method, path } of routes) {
    expect((await service.request(path, { method })).status, path).toBe(401);
    expect((await service.request(path, { method, token })).body.error.code, path).toBe('NOT_ADMIN');
  }
});

it('switches an experiment on by a flag, and off for everybody by archiving it', async () => {
  const user = await service.signUp();
  await asStaff('POST', 'experiments', { experiment: { _id: 'trial', title: 'Trial', staffEnabled: true } });
  expect((await getOwnRecord(staff)).body.user.experiments).toContain('trial');
  expect((await getOwnRecord(user)).body.user.experiments).not.toContain('trial');

  const addUserEmails = [` ${user.email} `, user.email.toUpperCase(), 'nobody@example.com'];
  expect((await asStaff('PUT', 'experiments/trial/users', { addUserEmails })).body).toEqual({
    result: { addedUsers: 1, removedUsers: 0 },
  });
  expect((await getOwnRecord(user)).body.user.experiments).toContain('trial');

  await asStaff('PUT', 'experiments/trial', { experiment: { archived: true } });
  const { experiments, flags } = (await getOwnRecord(user)).body.user;
  expect(experiments).not.toContain('trial');
  expect(flags).toEqual({});

  await asStaff('DELETE', 'experiments/trial');
  expect(service.stores.users.get(user.userId)?.flags).toEqual({});
});

it.each([
  ['POST', 'experiments', { experiment: { _id: 'boardSearch', title: '' } }, 409],
  ['POST', 'experiments', { experiment: { _id: 'constructor', title: '' } }, 400],
  ['PUT', 'experiments/graphDb', { experiment: { userGroupEnabled: true, userGroupMin: 9, userGroupMax: 2 } }, 400],
  ['DELETE', 'experiments/tiptapConversion', undefined, 400],
  ['POST', 'ip-address/banned', { ipAddress: '172.16.0.1' }, 400],
  ['POST', 'app-version-rules/rules', { platform: 'web', modifier: '<', version: 'soon' }, 400],
  ['GET', 'content-reports?limit=-1', undefined, 400],
  ['GET', 'elements/any/graph', undefined, 400],
  ['GET', 'users/nobody', undefined, 404],
])('refuses %s %s with %j', async (method, route, body, status) => {
  expect((await asStaff(method, route, body)).status).toBe(status);
});

it('changes an address unless it is taken, and throws a locked account out', async () => {
  const user = await service.signUp();
  const route = `users/${user.userId}`;
  expect((await asStaff('PUT', `${route}/email`, { email: staff.email })).status).toBe(409);
  await asStaff('PUT', `${route}/email`, { email: ' Moved@example.com ' });
  expect((await asStaff('GET', 'users?query=MOVED@')).body).toMatchObject({ users: [{ _id: user.userId }] });

  await asStaff('PUT', `${route}/lock`, { lockReason: 'Spam' });
  expect((await getOwnRecord(user)).status).toBe(401);
  expect((await asStaff('GET', `${route}/activity?offset=1`)).body).toMatchObject([
    { activityType: 'LOCK', details: { reason: 'Spam' } },
    { activityType: 'EMAIL_CHANGE' },
    { activityType: 'REGISTER' },
  ]);
});

it('pages through content reports and files a classified one under its new status', async () => {
  for (const otherDetails of ['first', 'second']) {
    await service.request('content-reports', {
      body: { boardId: staff.homeId, reason: 'OTHER', source: 'USER', otherDetails },
    });
  }
  const list = async (query: string) =>
    (await asStaff<{ reports: ContentReport[] }>('GET', `content-reports?${query}`)).body.reports;

  const [newest] = await list('limit=1');
  expect(await list(`before=${newest?.reportTimestamp}`)).toMatchObject([{ otherDetails: 'first' }]);
  await asStaff('PUT', `content-reports/${newest?._id}`, { status: 'CONFIRMED', classification: 'SPAM' });
  expect(await list('status=CONFIRMED')).toMatchObject([{ otherDetails: 'second', classification: 'SPAM' }]);
});

it.each([
  ['iphone-swift', '3.9.0', true],
  ['ipad-pwa', '3.10.0', true],
  ['iphone-swift', '3.10.1', false],
  ['web', '3.9.0', false],
])('applies "ios <= 3.10.0" to %s %s: %s', async (appType, version, isBlocked) => {
  await asStaff('POST', 'app-version-rules/rules', { platform: 'ios', modifier: '<=', version: '3.10.0' });
  expect((await service.request(`version/status?appType=${appType}&version=${version}`)).body).toEqual({ isBlocked });
});

it.each([
  ['a banned address', '203.0.113.1', {}, 403],
  ['an expired ban', '203.0.113.2', { expiresAt: 1 }, 200],
  ['a ban that is also allowed', '203.0.113.3', { isAllowed: true }, 200],
  ['this machine', '127.0.0.1', {}, 200],
])(
  'answers %s',
  async (_case, ipAddress, { expiresAt, isAllowed }: { expiresAt?: number; isAllowed?: boolean }, status) => {
    const { db } = service.stores;
    saveAddressRule(db, 'banned', { ipAddress, expiresAt, reason: '', addedBy: '', addedAt: 0 });
    if (isAllowed) await asStaff('POST', 'ip-address/allowed', { ipAddress });

    const app = fastify();
    turnAwayBannedAddresses(app, db);
    app.get('/', () => 'hello');
    expect((await app.inject({ url: '/', remoteAddress: `::ffff:${ipAddress}` })).statusCode).toBe(status);
  },
);

it("deletes only the user's own elements, logs a look at them, and brings them back with their contents", async () => {
  const { userId, homeId } = await service.signUp();
  const { elements, db } = service.stores;
  const boardId = service.seed.add('BOARD', homeId);
  const noteId = service.seed.add('CARD', boardId);
  const foreignId = service.seed.add('CARD', staff.homeId);

  expect(
    (await asStaff('DELETE', `users/${userId}/elements`, { elementIds: [boardId, foreignId, homeId] })).body,
  ).toMatchObject({
    [boardId]: { success: true },
    [foreignId]: { success: false },
    [homeId]: { success: false },
  });
  expect(elements.getRow(noteId)?.state).toBe('DELETED');

  const graph = await asStaff<AdminElement[]>('GET', `elements/${boardId}/graph?reason=50%2525%2520off`);
  expect(graph.body.map(({ _id }) => _id)).toEqual([boardId, homeId, noteId]);
  expect(db.all('SELECT reason FROM staff_access_log WHERE target_id = ?', boardId)).toEqual([{ reason: '50% off' }]);

  await asStaff('PUT', `elements/${boardId}/restore`);
  expect(elements.getRow(noteId)?.state).toBe('PRESENT');
  expect((await asStaff('PUT', `elements/${boardId}/move`, { targetParentId: boardId })).status).toBe(400);
});

it('takes a user off a shared board, but never its owner', async () => {
  const { userId } = await service.signUp();
  const boardId = service.seed.add('BOARD', staff.homeId, {
    acl: { [staff.userId]: PERMISSION_VALUES.OWNER, [userId]: PERMISSION_VALUES.FULL_ACCESS },
  });
  const list = async () =>
    (await asStaff<{ sharedBoards: SharedBoard[] }>('GET', `users/${userId}/shared-boards`)).body.sharedBoards;

  expect(await list()).toMatchObject([{ boardId, owner: staff.userId }]);
  expect((await asStaff('DELETE', `users/${staff.userId}/shared-boards/${boardId}`)).status).toBe(403);
  await asStaff('DELETE', `users/${userId}/shared-boards/${boardId}`);
  expect(await list()).toEqual([]);
});
