import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { HOUR } from '#common/utils/timeUtil.ts';
import {
  buildRegistration,
  getMailedLink,
  getMailsTo,
  signUpVerified,
  type TestAccount,
  verifyByLink,
} from '#server/testing/apiClient.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { getPermission } from '../permissions/rights.ts';

const email = 'mira@example.com';

let service: TestService;
let ada: TestAccount;
beforeEach(async () => {
  service = await startTestService();
  ada = await signUpVerified(service.origin);
});
afterEach(() => service.close());

const invite = (emails: string[], { token } = ada, message?: string) =>
  service.request('invite/send', { token, body: { emails, message } });

const getHomeLinks = ({ homeId }: TestAccount) =>
  service.stores.elements.getChildren(homeId).map(({ content }) => content);

const getValue = ({ userId }: TestAccount, id: string) => getPermission(service.stores.elements, { userId }, id);

/** Invites Mira to a board, but not to the one inside it. */
async function inviteToBoard() {
  await invite([email]);
  const invitedId = service.stores.users.getInvited(email)?._id ?? '';
  const boardId = service.seed.add('BOARD', ada.homeId, { acl: { [ada.userId]: 31, [invitedId]: 15 } });
  const closedId = service.seed.add('BOARD', boardId, { acl: { [ada.userId]: 31, [invitedId]: -(2 ** 31) } });
  const inviteCode = (await getMailedLink(service.origin, email)).searchParams.get('inviteCode') ?? '';
  return { boardId, closedId, inviteCode };
}

it('makes the invited record the account, verified and with its boards, and takes the code once', async () => {
  const { boardId, inviteCode } = await inviteToBoard();
  expect((await service.request(`auth/invitation/${inviteCode}`)).body).toEqual({ email });

  const invitedId = service.stores.users.getInvited(email)?._id ?? '';
  const { take } = await connectSocket(service.origin, ada, [invitedId]);
  const mira = await service.signUp({ email, inviteCode });
  expect(await take()).toContainEqual(
    expect.objectContaining({ type: 'USER_UPDATE', changes: expect.objectContaining({ name: mira.user.name }) }),
  );
  expect(mira.user).toMatchObject({ isEmailVerified: true, isInvited: false, isRegistered: true });
  expect([getValue(mira, boardId), getHomeLinks(mira)]).toEqual([15, [{ linkTo: boardId }]]);

  expect((await service.request(`auth/invitation/${inviteCode}`)).status).toBe(404);
  const again = await service.request('auth/register', { body: buildRegistration({ inviteCode }) });
  expect(again.body.error.details).toHaveProperty('inviteCode');
});

it('does not let an invitation vouch for another address', async () => {
  const { inviteCode } = await inviteToBoard();
  expect((await service.signUp({ email: 'boss@example.com', inviteCode })).user.isEmailVerified).toBe(false);
});

it('gives the bare claim of the address nothing, and its proof the rights and the blocks', async () => {
  const { boardId, closedId } = await inviteToBoard();
  const mira = await service.signUp({ email });
  expect([getValue(mira, boardId), getHomeLinks(mira)]).toEqual([0, []]);

  const { take } = await connectSocket(service.origin, ada, [boardId]);
  await verifyByLink(await getMailedLink(service.origin, email));
  expect([getValue(mira, boardId), getHomeLinks(mira)]).toEqual([15, [{ linkTo: boardId }]]);
  expect(getValue(mira, closedId)).toBeLessThanOrEqual(0);
  expect(await take()).toContainEqual(
    expect.objectContaining({ id: boardId, acl: { [ada.userId]: 31, [mira.userId]: 15 } }),
  );
});

it('mails escaped text to those without an account, for a verified sender only', async () => {
  const bob = await service.signUp();
  expect((await invite([email], bob)).status).toBe(403);

  await invite([email.toUpperCase(), email, bob.email], ada, '<script>alert(1)</script>');
  expect((await getMailsTo(service.origin, email)).map(({ html }) => html)).toEqual([
    expect.stringContaining('&lt;script&gt;'),
  ]);
  expect((await getMailsTo(service.origin, bob.email)).map(({ subject }) => subject)).toEqual([
    'Please verify your email',
  ]);
});

it('takes 20 good addresses at once and 200 a day', async () => {
  const addresses = (count: number) => Array.from({ length: count }, (_, index) => `guest${index}@example.com`);
  for (const wrong of [[], addresses(21), [email, 'nobody']]) expect((await invite(wrong)).status).toBe(400);

  for (let round = 0; round < 10; round++) expect((await invite(addresses(20))).status).toBe(200);
  expect((await invite([email])).status).toBe(429);
  expect(await getMailsTo(service.origin, email)).toEqual([]);

  service.stores.users.update(ada.userId, { flags: { disableInviteLimit: true } });
  expect((await invite([email])).status).toBe(200);
});

it('mails only so many addresses an hour for one network, which keeps nobody from an account or a password', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + HOUR });
  const bob = await signUpVerified(service.origin);
  const inviteTwenty = (sender: TestAccount, round: number) =>
    invite(
      Array.from({ length: 20 }, (_, index) => `guest${round}-${index}@example.com`),
      sender,
    );
  const statuses: number[] = [];
  for (let round = 0; round < 15; round++) statuses.push((await inviteTwenty(round < 10 ? ada : bob, round)).status);
  // The mail for Bob's own sign-up counts too.
  expect(statuses).toEqual([...Array(14).fill(200), 429]);
  for (let index = 0; index < 19; index++) await invite([`last${index}@example.com`], bob);

  const eve = await service.signUp();
  expect(await getMailsTo(service.origin, eve.email)).toEqual([]);
  const askAgain = async () => (await service.request('auth/email/request-verification', eve)).status;
  expect(await askAgain()).toBe(429);
  await service.request('auth/password/reset', { body: { email: eve.email } });
  expect(await getMailsTo(service.origin, eve.email)).toHaveLength(1);

  vi.advanceTimersByTime(HOUR);
  expect(await askAgain()).toBe(200);
  vi.useRealTimers();
});

it('leads a guest who signs up on a published board back to it, by the link alone', async () => {
  const publicBoardId = service.seed.add('BOARD', ada.homeId);
  const permissionId = service.seed.publish(publicBoardId).id;

  const guest = await service.signUp({ publicBoardId, permissionId });
  expect(getHomeLinks(guest)).toEqual([{ linkTo: publicBoardId, permissionId }]);
  expect(getValue(guest, publicBoardId)).toBe(0);
  const inside = await service.signUp({ publicBoardId: service.seed.add('BOARD', publicBoardId), permissionId });
  expect(getHomeLinks(inside)).toEqual([{ linkTo: publicBoardId, permissionId }]);
  expect(getHomeLinks(await service.signUp({ publicBoardId: ada.homeId, permissionId }))).toEqual([]);
});
