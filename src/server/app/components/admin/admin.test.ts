/*
 * Drives the staff routes over HTTP against one running service and checks the answers, the stores
 * behind them and what other users get to see. The service, its database and the staff account are
 * shared by all tests, and most of what a test creates stays there. Tests therefore work with
 * users, codes and addresses of their own, and one that counts everything depends on no other test
 * adding to it.
 */
import { subscribe, unsubscribe } from 'node:diagnostics_channel';
import fastify from 'fastify';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import type { AdminElement, AdminUser, ReferralsAnswer, SharedBoard } from '#common/api/adminApi.ts';
import type { ContentReport } from '#common/api/contentReportsApi.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { getMailsTo, type TestAccount } from '#server/testing/apiClient.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { createCallerAddressReader } from '../../http/callerAddress.ts';
import { ROUTES } from '../../routes.ts';
import { saveAddressRule, turnAwayBannedAddresses } from './addressRules.ts';

let service: TestService;
let staff: TestAccount;

beforeAll(async () => {
  service = await startTestService();
  staff = await service.signUp();
  // The role is written straight into the store after the sign-up. The token from before it then
  // opens the staff routes.
  service.stores.users.update(staff.userId, { role: 'STAFF' });
});
afterAll(() => service.close());

const asStaff = <Body>(method: string, route: string, body?: unknown) =>
  service.request<Body>(`admin/${route}`, { token: staff.token, method, body });

/**
 * Reads the table itself, so a test sees exactly which looks at a target were logged, and with
 * which words.
 */
const getReasons = (targetId: string) =>
  service.stores.db
    .all<{ reason: string }>('SELECT reason FROM staff_access_log WHERE target_id = ?', targetId)
    .map(({ reason }) => reason);

const getOwnRecord = ({ token }: TestAccount) => service.request<{ user: AdminUser }>('users/me', { token });

it('keeps guests and ordinary users out of every staff route', async () => {
  const { token } = await service.signUp();
  // The routes come from the real route table, so a staff route added later is covered without a
  // change here.
  const routes = ROUTES.filter(({ path }) => path.startsWith('admin/'));
  // If the filter matched nothing, the loop below would pass without having tested anything.
  expect(routes).not.toHaveLength(0);

  for (const { method, path } of routes) {
    // Paths go out with placeholders such as :userId unfilled, so the refusal has to come before
    // any lookup. The path is also the message that names a failing route.
    expect((await service.request(path, { method })).status, path).toBe(401);
    expect((await service.request(path, { method, token })).body.error.code, path).toBe('NOT_ADMIN');
  }
});

it('switches an experiment on by a flag, and off for everybody by archiving it', async () => {
  const user = await service.signUp();
  await asStaff('POST', 'experiments', { experiment: { _id: 'trial', title: 'Trial', staffEnabled: true } });
  // staffEnabled opens the experiment to staff alone; an ordinary user needs the flag set below.
  expect((await getOwnRecord(staff)).body.user.experiments).toContain('trial');
  expect((await getOwnRecord(user)).body.user.experiments).not.toContain('trial');

  // Three entries add one user: the first two are the same address with spaces and in capitals,
  // and nobody has the third.
  const addUserEmails = [` ${user.email} `, user.email.toUpperCase(), 'nobody@example.com'];
  expect((await asStaff('PUT', 'experiments/trial/users', { addUserEmails })).body).toEqual({
    result: { addedUsers: 1, removedUsers: 0 },
  });
  expect((await getOwnRecord(user)).body.user.experiments).toContain('trial');

  await asStaff('PUT', 'experiments/trial', { experiment: { archived: true } });
  const { experiments, flags } = (await getOwnRecord(user)).body.user;
  expect(experiments).not.toContain('trial');
  expect(flags).toEqual({});

  // Here the store is asked instead of the user's own view, as deleting must leave no flag in the
  // record itself.
  await asStaff('DELETE', 'experiments/trial');
  expect(service.stores.users.get(user.userId)?.flags).toEqual({});
});

// Each row breaks one rule, for example an id that every plain object already has as a property, a
// group range from 9 down to 2, or a look at a graph without a reason.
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
  ['PUT', 'icons/nothing', { keywords: '' }, 404],
])('refuses %s %s with %j', async (method, route, body, status) => {
  expect((await asStaff(method, route, body)).status).toBe(status);
});

it('changes an address unless it is taken, and throws a locked account out, which gets no more mails', async () => {
  const user = await service.signUp();
  const route = `users/${user.userId}`;
  // The staff member already uses this address.
  expect((await asStaff('PUT', `${route}/email`, { email: staff.email })).status).toBe(409);
  await asStaff('PUT', `${route}/email`, { email: ' Moved@example.com ' });
  // The address was sent with spaces and a capital letter, and the search is in capitals, so both
  // have to be normalised for a match.
  expect((await asStaff('GET', 'users?query=MOVED@')).body).toMatchObject({ users: [{ _id: user.userId }] });
  // The refused attempt above has left no entry, only the change that went through.
  expect(getReasons(user.userId)).toEqual(['Sign-in address changed']);

  await asStaff('PUT', `${route}/lock`, { lockReason: 'Spam' });
  // The lock ends the sessions, so the token from the sign-up is worth nothing now.
  expect((await getOwnRecord(user)).status).toBe(401);
  // The offset skips the one entry that is newer than the lock. The remaining three must match
  // exactly, newest first.
  expect((await asStaff('GET', `${route}/activity?offset=1`)).body).toMatchObject([
    { activityType: 'LOCK', details: { reason: 'Spam' } },
    { activityType: 'EMAIL_CHANGE' },
    { activityType: 'REGISTER' },
  ]);

  const askForLink = () => service.request('auth/password/reset', { body: { email: 'moved@example.com' } });
  const countMails = async () => (await getMailsTo(service.origin, 'moved@example.com')).length;
  // The address may have received mail already, so only the difference is checked.
  const before = await countMails();
  await askForLink();
  expect(await countMails()).toBe(before);

  await asStaff('DELETE', `${route}/lock`);
  expect(service.stores.users.get(user.userId)?.isLocked).toBe(false);
});

it('leaves a verified address in place until the new one is verified, too', async () => {
  const { userId, email } = await service.signUp();
  service.stores.users.update(userId, { isEmailVerified: true });
  await asStaff('PUT', `users/${userId}/email`, { email: 'typo@example.com' });
  // The new address waits in newEmail, while the verified one stays valid for signing in. In the
  // test above, the unverified address was replaced at once.
  expect(service.stores.users.get(userId)).toMatchObject({ email, newEmail: 'typo@example.com' });
});

it('pages through content reports and files a classified one under its new status', async () => {
  // The reports are sent without a token, as guests can file them, too.
  for (const otherDetails of ['first', 'second']) {
    await service.request('content-reports', {
      body: { boardId: staff.homeId, reason: 'OTHER', source: 'USER', otherDetails },
    });
  }
  const list = async (query: string) =>
    (await asStaff<{ reports: ContentReport[] }>('GET', `content-reports?${query}`)).body.reports;

  const [newest] = await list('limit=1');
  // The time of the newest report is an exclusive bound, so only the older one is left.
  expect(await list(`before=${newest?.reportTimestamp}`)).toMatchObject([{ otherDetails: 'first' }]);
  await asStaff('PUT', `content-reports/${newest?._id}`, { status: 'CONFIRMED', classification: 'SPAM' });
  expect(await list('status=CONFIRMED')).toMatchObject([{ otherDetails: 'second', classification: 'SPAM' }]);
});

// Versions compare number by number: 3.9.0 is below 3.10.0, though as text it would sort after it.
// Both the iPhone and the iPad app count as ios, and web doesn't.
it.each([
  ['iphone-swift', '3.9.0', true],
  ['ipad-pwa', '3.10.0', true],
  ['iphone-swift', '3.10.1', false],
  ['web', '3.9.0', false],
])('applies "ios <= 3.10.0" to %s %s: %s', async (appType, version, isBlocked) => {
  await asStaff('POST', 'app-version-rules/rules', { platform: 'ios', modifier: '<=', version: '3.10.0' });
  expect((await service.request(`version/status?appType=${appType}&version=${version}`)).body).toEqual({ isBlocked });
});

// Each case has an address of its own, because the rules stay in the shared database. An expiry of
// 1 is a millisecond after the start of 1970 and so long past.
it.each([
  ['a banned address', '203.0.113.1', {}, 403],
  ['an expired ban', '203.0.113.2', { expiresAt: 1 }, 200],
  ['a ban that is also allowed', '203.0.113.3', { isAllowed: true }, 200],
  ['this machine', '127.0.0.1', {}, 200],
])(
  'answers %s',
  async (_case, ipAddress, { expiresAt, isAllowed }: { expiresAt?: number; isAllowed?: boolean }, status) => {
    const { db } = service.stores;
    // Saved without the route, so that a past expiry and this machine's own address needn't get
    // through its checks.
    saveAddressRule(db, 'banned', { ipAddress, expiresAt, reason: '', addedBy: '', addedAt: 0 });
    if (isAllowed) await asStaff('POST', 'ip-address/allowed', { ipAddress });

    // A bare app with nothing but the hook is enough, and inject lets the test choose the remote
    // address.
    const app = fastify();
    turnAwayBannedAddresses(app, db, createCallerAddressReader({ url: undefined }));
    app.get('/', () => 'hello');
    // This is how an IPv4 address looks on an IPv6 socket. The prefix has to be taken off before
    // the address can match a rule.
    expect((await app.inject({ url: '/', remoteAddress: `::ffff:${ipAddress}` })).statusCode).toBe(status);
  },
);

it("deletes only the user's own elements, logs a look at them, and brings them back with their contents", async () => {
  const { userId, homeId } = await service.signUp();
  const { elements } = service.stores;
  const boardId = service.seed.add('BOARD', homeId);
  const noteId = service.seed.add('CARD', boardId);
  const url = 'http://files.test/storage/gone/plan.txt';
  const fileId = service.seed.add('FILE', boardId, { content: { file: { url } } });
  const foreignId = service.seed.add('CARD', staff.homeId);

  // One request names an element of the user, one of somebody else and a root board. The two
  // refusals don't stop the first deletion.
  expect(
    (await asStaff('DELETE', `users/${userId}/elements`, { elementIds: [boardId, foreignId, homeId] })).body,
  ).toMatchObject({
    [boardId]: { success: true },
    [foreignId]: { success: false },
    [homeId]: { success: false },
  });
  // The card was never named in the request; it goes along with its board.
  expect(elements.getRow(noteId)?.state).toBe('DELETED');

  // The reason is encoded twice. Reading the query turns 50%2525%2520off into 50%25%20off, and
  // decodeURI in accessLog.ts turns that into "50% off".
  const graph = await asStaff<AdminElement[]>('GET', `elements/${boardId}/graph?reason=50%2525%2520off`);
  // The graph holds the board, its parent and its contents. Only the file is marked as gone, since
  // nothing is stored under its URL.
  expect(new Map(graph.body.map(({ _id, isFileGone }) => [_id, isFileGone]))).toEqual(
    new Map([boardId, homeId, noteId, fileId].map((id) => [id, id === fileId])),
  );
  expect(getReasons(boardId)).toEqual(['50% off']);

  await asStaff('PUT', `elements/${boardId}/restore`);
  expect(elements.getRow(noteId)?.state).toBe('PRESENT');
  const moveTo = async (targetParentId: string) =>
    (await asStaff('PUT', `elements/${boardId}/move`, { targetParentId })).status;
  const colleague = await service.signUp();
  const acl = { [userId]: 31, [colleague.userId]: 15 };
  const sharedId = service.seed.add('BOARD', homeId, { acl });
  // This board belongs to the staff member, and the user merely has access to it.
  const trapId = service.seed.add('BOARD', staff.homeId, { acl: { [staff.userId]: 31, [userId]: 15 } });
  // A board can't be moved into itself, but it can go to another one that the user shares with a
  // colleague.
  expect([await moveTo(boardId), await moveTo(sharedId)]).toEqual([400, 200]);
  expect(elements.getRow(boardId)?.boardId).toBe(sharedId);
  expect(await moveTo(trapId)).toBe(200);
  // Both completed moves are logged with their target, while the refused one has left no entry.
  expect(getReasons(boardId)).toEqual(['50% off', `Moved to ${sharedId}`, `Moved to ${trapId}`]);
});

it('takes a user off a shared board, but never its owner', async () => {
  const { userId } = await service.signUp();
  const boardId = service.seed.add('BOARD', staff.homeId, {
    acl: { [staff.userId]: PERMISSION_VALUES.OWNER, [userId]: PERMISSION_VALUES.FULL_ACCESS },
  });
  const list = async () =>
    (await asStaff<{ sharedBoards: SharedBoard[] }>('GET', `users/${userId}/shared-boards`)).body.sharedBoards;

  expect(await list()).toMatchObject([{ boardId, owner: staff.userId }]);
  // Has to come before the next call of list, which would log a second look.
  expect(getReasons(userId)).toEqual(['Shared boards']);
  // The owner is named in the acl as well, so the board is found and the refusal is a 403, not a
  // 404.
  expect((await asStaff('DELETE', `users/${staff.userId}/shared-boards/${boardId}`)).status).toBe(403);
  await asStaff('DELETE', `users/${userId}/shared-boards/${boardId}`);
  expect(await list()).toEqual([]);
});

it('cuts the sockets of an address when it is banned, and keeps it off them and off the files', async () => {
  const ipAddress = '203.0.113.9';
  const user = await service.signUp();
  const upload = {
    filename: 'a.png',
    contentType: 'image/png',
    fileType: 'IMAGE',
    elementId: user.homeId,
    fileSize: 1,
  };
  // The URL is fetched before the ban and needs no token later, so only the address can be the
  // reason for the 403 below.
  const ticket = await service.request<{ presignedUrl: string }>('elements/attachments/presign', {
    token: user.token,
    body: upload,
  });
  // Node publishes each new server connection on this channel. Overwriting remoteAddress there
  // makes local connections look as if they came from the address under test.
  const disguise = (message: unknown) =>
    Object.defineProperty((message as { socket: object }).socket, 'remoteAddress', { value: ipAddress });
  subscribe('net.server.socket', disguise);
  // Runs even when the test fails; otherwise later tests would connect under the false address.
  onTestFinished(() => void unsubscribe('net.server.socket', disguise));

  const { socket } = await connectSocket(service.origin, user);
  // Listens before the ban is sent, so the disconnect can't be missed.
  const cut = new Promise((resolve) => socket.on('disconnect', resolve));
  await asStaff('POST', 'ip-address/banned', { ipAddress });
  await cut;
  await expect(connectSocket(service.origin, user)).rejects.toThrow();
  expect((await fetch(ticket.body.presignedUrl)).status).toBe(403);
  // Done in the store, because a request over a new connection would itself come from the banned
  // address.
  service.stores.db.run('DELETE FROM address_rules WHERE address = ?', ipAddress);
});

it('lists feedback on the assistant by status', async () => {
  const body = { conversationId: 'c', feedbackCategories: ['NO_RESPONSE'] };
  await service.request('ai/feedback-reports', { token: staff.token, body });
  const list = async (status: string) =>
    (await asStaff<{ feedbackReports: { _id: string }[] }>('GET', `ai/feedback-reports?status=${status}`)).body
      .feedbackReports;

  // The first open report is resolved and has to move from one list to the other, leaving the
  // first one empty.
  await asStaff('PUT', `ai/feedback-reports/${(await list('Open'))[0]?._id}`, { status: 'Resolved' });
  expect([await list('Open'), await list('Resolved')]).toMatchObject([[], [{ ...body, status: 'Resolved' }]]);
});

it("gives everybody's icon search the terms and fallbacks that staff set", async () => {
  const { body } = await asStaff('PUT', 'icons/cat', { keywords: ' zzyzx road,,pet ', fallback: true });
  // Terms are split at commas and trimmed, and empty ones are dropped. The space inside a term
  // stays.
  expect(body).toMatchObject({ icon: { keywords: ['zzyzx road', 'pet'] } });
  expect((await service.request('icons?search=zzyzx')).body).toMatchObject({ icons: [{ id: 'cat' }] });
  // Without a search the fallbacks are returned, with the new one first.
  expect((await service.request('icons?count=2')).body).toMatchObject({ icons: [{ id: 'cat' }, { id: 'lightbulb' }] });
});

it('counts sign-ups by their code, whatever it is called, and leaves a hidden one out', async () => {
  // The campaign goes before the source, so this sign-up counts for a/b and not for poster.
  await service.signUp({ utm: { utm_campaign: 'a/b', utm_source: 'poster' } });
  // As a key of a plain object, this name would reach the prototype instead of making an entry.
  await service.signUp({ utm: { utm_source: '__proto__' } });
  expect((await asStaff('GET', 'influencers/utm-codes')).body).toEqual({ utmCodes: ['__proto__', 'a/b'] });
  // The encoded slash has to stay part of the code and not split the path.
  expect((await asStaff('GET', 'marketing-campaigns/a%2Fb')).body).toMatchObject({ signUps: 1 });

  const { body } = await asStaff<ReferralsAnswer>('PUT', 'influencers/referrals/visibility', {
    utmCode: 'a/b',
    visible: false,
  });
  expect(body).toMatchObject({ allCounts: [{ utmCode: '__proto__' }], hiddenUtmCodes: ['a/b'] });
  // The keys are days, so only the values are compared: one sign-up on a single day.
  expect(Object.values(body.allCounts[0]?.counts ?? {})).toEqual([1]);
});
