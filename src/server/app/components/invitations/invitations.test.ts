/*
 * Runs a real service for each test and checks over HTTP whom an invitation lets in, to what and
 * how often. Codes and links are taken from the mails, as a reader would get them, while boards
 * are mostly seeded and rights read directly in the stores. The tests go from the invited person's
 * own sign-up to mails that are passed on, strangers who claimed the address, unsubscribing and
 * the sending limits, and end with guests of a published board.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { InvitationAcceptedResponse, InvitationResponse } from '#common/api/authApi.ts';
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
/**
 * The sender in most tests. Verified, because inviting is refused with 403 otherwise.
 */
let ada: TestAccount;
beforeEach(async () => {
  service = await startTestService();
  ada = await signUpVerified(service.origin);
});
afterEach(() => service.close());

const invite = (emails: string[], { token } = ada, message?: string) =>
  service.request('invite/send', { token, body: { emails, message } });

/**
 * A board that an account has gained shows up as a link among the children of its home board.
 */
const getHomeLinks = ({ homeId }: TestAccount) =>
  service.stores.elements.getChildren(homeId).map(({ content }) => content);

const getValue = ({ userId }: TestAccount, id: string) => getPermission(service.stores.elements, { userId }, id);

/** Invites Mira to a board, but not to the one inside it. */
async function inviteToBoard() {
  // The invitation comes first, as it creates the record whose id the two boards name. It is about
  // no board itself, so its code makes no offer to others.
  await invite([email]);
  const invitedId = service.stores.users.getInvited(email)?._id ?? '';
  const boardId = service.seed.add('BOARD', ada.homeId, { acl: { [ada.userId]: 31, [invitedId]: 15 } });
  const closedId = service.seed.add('BOARD', boardId, { acl: { [ada.userId]: 31, [invitedId]: -(2 ** 31) } });
  const inviteCode = (await getMailedLink(service.origin, email)).searchParams.get('inviteCode') ?? '';
  return { boardId, closedId, inviteCode };
}

it('makes the invited record the account, verified and with its boards, and takes the code once', async () => {
  const { boardId, inviteCode } = await inviteToBoard();
  // JSON drops an undefined openBoardId, so three fields are the whole answer.
  expect((await service.request(`auth/invitation/${inviteCode}`)).body).toEqual({
    email,
    hasAccount: false,
    isForOthers: false,
  });

  // Read before the sign-up, which turns the invited record into an account that is no longer
  // found as invited.
  const invitedId = service.stores.users.getInvited(email)?._id ?? '';
  const { take } = await connectSocket(service.origin, ada, [invitedId]);
  const mira = await service.signUp({ email, inviteCode });
  expect(await take()).toContainEqual(
    expect.objectContaining({ type: 'USER_UPDATE', changes: expect.objectContaining({ name: mira.user.name }) }),
  );
  expect(mira.user).toMatchObject({ isEmailVerified: true, isInvited: false, isRegistered: true });
  // The inner board is closed to her, and the home board gets one link, to the outer one.
  expect([getValue(mira, boardId), getHomeLinks(mira)]).toEqual([15, [{ linkTo: boardId }]]);

  // The code is spent: a guest finds no invitation, and a registration with it fails on that
  // field.
  expect((await service.request(`auth/invitation/${inviteCode}`)).status).toBe(404);
  const again = await service.request('auth/register', { body: buildRegistration({ inviteCode }) });
  expect(again.body.error.details).toHaveProperty('inviteCode');
});

it('does not let an invitation vouch for another address', async () => {
  const { inviteCode } = await inviteToBoard();
  // The code proves access to Mira's mailbox, which says nothing about the address given here.
  expect((await service.signUp({ email: 'boss@example.com', inviteCode })).user.isEmailVerified).toBe(false);
});

it('gives the bare claim of the address nothing, and its proof the rights and the blocks', async () => {
  const { boardId, closedId } = await inviteToBoard();
  const mira = await service.signUp({ email });
  // Signing up without the code proves nothing, so the rights stay with the invited record until
  // the mailed link is opened.
  expect([getValue(mira, boardId), getHomeLinks(mira)]).toEqual([0, []]);

  // Connected before the verification, so that the change of the board's rights is announced to
  // this socket.
  const { take } = await connectSocket(service.origin, ada, [boardId]);
  await verifyByLink(await getMailedLink(service.origin, email), mira);
  expect([getValue(mira, boardId), getHomeLinks(mira)]).toEqual([15, [{ linkTo: boardId }]]);
  expect(getValue(mira, closedId)).toBeLessThanOrEqual(0);
  // The account's id has taken the place of the invited one in the rights, with the same value.
  expect(await take()).toContainEqual(
    expect.objectContaining({ id: boardId, acl: { [ada.userId]: 31, [mira.userId]: 15 } }),
  );
});

/** Shares a new board of the sender with Mira. Answers it, and the code of the mail. */
async function shareBoard(sender = ada, permissions = 15) {
  const boardId = service.seed.add('BOARD', sender.homeId, { acl: { [sender.userId]: 31 } });
  const body = { addNewUserEmails: [email], permissions };
  await service.request(`elements/${boardId}/share`, { token: sender.token, body });
  return { boardId, inviteCode: (await getMailedLink(service.origin, email)).searchParams.get('inviteCode') ?? '' };
}

const accept = (inviteCode: string, { token }: TestAccount) =>
  service.request<InvitationAcceptedResponse>(`auth/invitation/${inviteCode}`, { method: 'POST', token });

describe('an invitation that is passed on', () => {
  it('gives one other address its own board, as it is open to the invited person, who keeps everything', async () => {
    const party = await shareBoard();
    // A second sender invites the same person to another board, which the first code must not open
    // to a friend.
    const salaries = await shareBoard(await signUpVerified(service.origin));
    const invitedId = service.stores.users.getInvited(email)?._id ?? '';
    // Lowers Mira's rights from 15 to 9 after the mail has gone out. The friend gets 9, as an
    // offer is worth what she may do when it is taken.
    service.seed.grant(party.boardId, invitedId, 9);
    // Lies inside the offered board, whose rights would otherwise reach it. The friend holds 0
    // here before taking the offer, so Mira's block is copied to the friend as it is.
    const closedId = service.seed.add('BOARD', party.boardId, { acl: { [invitedId]: -(2 ** 31) } });

    const friend = await service.signUp({ inviteCode: party.inviteCode });
    expect([friend.userId === invitedId, getHomeLinks(friend)]).toEqual([false, [{ linkTo: party.boardId }]]);
    expect([getValue(friend, party.boardId), getValue(friend, salaries.boardId)]).toEqual([9, 0]);
    expect(getValue(friend, closedId)).toBeLessThan(0);
    // The same code again, after the friend has used up its one offer: the sign-up works, but
    // brings no board.
    const third = await service.signUp({ inviteCode: party.inviteCode });
    expect([getHomeLinks(third), getValue(third, party.boardId)]).toEqual([[], 0]);

    // Passing the mail on cost her nothing. She still gets the rights of her invited record, also
    // on the board of the other sender.
    const mira = await service.signUp({ email, inviteCode: party.inviteCode });
    expect([getValue(mira, party.boardId), getValue(mira, salaries.boardId)]).toEqual([9, 15]);
    // The mail leads back to the board from then on, and only for those who can open it.
    for (const [person, status] of [
      [friend, 200],
      [mira, 200],
      [third, 404],
    ] as const)
      expect((await service.request(`auth/invitation/${party.inviteCode}`, person)).status).toBe(status);
  });

  it('opens its board in an account with another address, when asked to', async () => {
    const { boardId, inviteCode } = await shareBoard();
    const other = await signUpVerified(service.origin);
    const look = async () => (await service.request<InvitationResponse>(`auth/invitation/${inviteCode}`, other)).body;
    expect(await look()).toEqual({ email, hasAccount: false, isForOthers: true });
    // Looking at the offer has given nothing yet; that takes the POST below.
    expect(getValue(other, boardId)).toBe(0);

    expect((await accept(inviteCode, other)).body).toEqual({ boardId });
    expect([getValue(other, boardId), getHomeLinks(other)]).toEqual([15, [{ linkTo: boardId }]]);
    // The offer is gone, but the code now leads this account back to the board it has got.
    expect(await look()).toMatchObject({ isForOthers: false, openBoardId: boardId });
    // A further account comes too late for the offer, and cannot claim the invited address either.
    expect((await accept(inviteCode, await service.signUp())).status).toBe(403);
  });

  // Each case takes away one condition of an offer: an account that is not blocked, an invited
  // person who can read the board, a board that is not deleted, and a code that names one.
  it.each<[string, (scene: { boardId: string; invitedId: string; other: TestAccount }) => unknown]>([
    ['who was removed from the board', ({ boardId, other }) => service.seed.grant(boardId, other.userId, -(2 ** 31))],
    ['once the invited person was removed', ({ boardId, invitedId }) => service.seed.grant(boardId, invitedId, -1)],
    ['once the board is deleted', ({ boardId }) => service.seed.move(boardId, ada.homeId, 'DELETED')],
    ['if it names no board', () => service.stores.db.run('UPDATE account_codes SET board_id = NULL')],
  ])('opens nothing to somebody else %s', async (_name, change) => {
    const { boardId, inviteCode } = await shareBoard();
    const other = await service.signUp();
    // The invited record exists since the sharing, so its id can be looked up by now.
    change({ boardId, other, invitedId: service.stores.users.getInvited(email)?._id ?? '' });
    expect((await accept(inviteCode, other)).status).toBe(403);
    // Compared with 0 instead of expected to be 0, because the removed account holds a negative
    // value.
    expect([getValue(other, boardId) > 0, getHomeLinks(other)]).toEqual([false, []]);
  });
});

describe('when a stranger has signed up with the invited address', () => {
  // In the first round the stranger signs up with the address before the invitation. In the
  // second, an existing account changes its address to it afterwards.
  it.each(['before', 'after'])('%s the invitation, only its owner gets in, by a new password', async (time) => {
    const early = time === 'before' ? await service.signUp({ email }) : undefined;
    const stranger = early ?? (await service.signUp({ email: 'mallory@example.com' }));
    const { boardId, inviteCode } = await shareBoard();
    if (!early) {
      const body = { email, password: stranger.password };
      await service.request('users/me/email', { method: 'PUT', body, token: stranger.token });
    }
    // The invitation lies in the same mailbox, so the subject tells the two mails apart.
    const verification = (await getMailsTo(service.origin, email)).find(({ subject }) => /verify/.test(subject));
    const isOpenTo = (person: TestAccount) => getValue(person, boardId) > 0;

    // What Mira may press in her mails, in a browser of her own.
    expect((await verifyByLink(new URL(verification?.links[0] ?? ''), {})).status).toBe(403);
    // The invitation is still found, although an account holds the address, since the invited
    // record is separate from that account.
    expect((await service.request(`auth/invitation/${inviteCode}`)).body).toMatchObject({ email, hasAccount: true });
    expect((await service.request(`auth/invitation/${inviteCode}`, { method: 'POST' })).status).toBe(401);
    expect(isOpenTo(stranger)).toBe(false);

    // The reset code arrives in Mira's mailbox, so using it proves that the address is hers.
    await service.request('auth/password/reset', { body: { email } });
    const code = (await getMailedLink(service.origin, email)).searchParams.get('code');
    await service.request('auth/password/change', { method: 'PUT', body: { email, code, password: 'my own horse' } });
    // The account now has the board, but the stranger's session is refused. Mira holds the new
    // password, so the account is hers.
    expect([isOpenTo(stranger), (await service.request('users/me', stranger)).status]).toEqual([true, 401]);
  });

  // Here Mira signed up herself and is logged in, so accepting confirms her address in either
  // order, without the verification mail.
  it.each(['before', 'after'])('%s it, the invitation verifies it where that account is logged in', async (time) => {
    const early = time === 'before' ? await service.signUp({ email }) : undefined;
    const { boardId, inviteCode } = await shareBoard();
    const mira = early ?? (await service.signUp({ email }));
    expect((await accept(inviteCode, mira)).body).toEqual({ boardId });
    expect([service.stores.users.get(mira.userId)?.isEmailVerified, getValue(mira, boardId)]).toEqual([true, 15]);
  });

  it('invites whoever is picked from a list by the address', async () => {
    const stranger = await service.signUp({ email });
    service.seed.add('BOARD', ada.homeId, { acl: { [ada.userId]: 31, [stranger.userId]: 1 } });
    const boardId = service.seed.add('BOARD', ada.homeId, { acl: { [ada.userId]: 31 } });
    // Sharing by user id gives an account with an unproven address no rights. It sends an
    // invitation to the address instead.
    await service.request(`elements/${boardId}/share`, { token: ada.token, body: { addUserIds: [stranger.userId] } });
    expect(getValue(stranger, boardId)).toBe(0);
    expect((await getMailsTo(service.origin, email))[0]?.links[0]).toContain('inviteCode=');
  });
});

it('ends by a link in its mail, and by no other word of whoever has signed up with the address', async () => {
  await invite([email]);
  // The first link in the mail is the invitation, the second the one to unsubscribe.
  const [, unsubscribeLink = ''] = (await getMailsTo(service.origin, email))[0]?.links ?? [];
  const squatter = await service.signUp({ email });
  const { searchParams } = new URL(unsubscribeLink);
  const refuse = (fields: object) =>
    service.request('users/email/preferences', {
      method: 'PUT',
      token: squatter.token,
      body: { email, unsubscribeType: Number(searchParams.get('type')), ...fields },
    });
  // Counts by the start of the subject, because the squatter's sign-up sends mail to this address
  // too.
  const countInvitations = async () =>
    (await getMailsTo(service.origin, email)).filter(({ subject }) => subject.startsWith('Ada')).length;

  // Without the signature from the mail the request is answered with 200, yet the next invitation
  // still arrives and makes two. With it, the count stays at two.
  expect((await refuse({})).status).toBe(200);
  await shareBoard();
  expect(await countInvitations()).toBe(2);
  expect((await refuse({ signature: searchParams.get('signature') })).status).toBe(200);
  await shareBoard();
  expect(await countInvitations()).toBe(2);
});

it('mails escaped text to those without an account, for a verified sender only', async () => {
  const bob = await service.signUp();
  expect((await invite([email], bob)).status).toBe(403);

  // Both spellings are one address and yield one mail. Bob has an account, so he gets no
  // invitation beside the verification mail of his sign-up.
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
  // No address, 21 addresses, or a single bad one among good ones: the whole request is refused.
  for (const wrong of [[], addresses(21), [email, 'nobody']]) expect((await invite(wrong)).status).toBe(400);

  // Ten rounds of 20 use up the 200 of the day, so one more address is refused, and no mail goes
  // out for it.
  for (let round = 0; round < 10; round++) expect((await invite(addresses(20))).status).toBe(200);
  expect((await invite([email])).status).toBe(429);
  expect(await getMailsTo(service.origin, email)).toEqual([]);

  service.stores.users.update(ada.userId, { flags: { disableInviteLimit: true } });
  expect((await invite([email])).status).toBe(200);
});

it('mails only so many addresses an hour for one network, which keeps nobody from an account or a password', async () => {
  // Fakes the date alone, so that timers and the network run on. Starting an hour ahead leaves the
  // mail of Ada's sign-up outside the hour that is counted.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + HOUR });
  const bob = await signUpVerified(service.origin);
  const inviteTwenty = (sender: TestAccount, round: number) =>
    invite(
      Array.from({ length: 20 }, (_, index) => `guest${round}-${index}@example.com`),
      sender,
    );
  const statuses: number[] = [];
  // Ada's 200 for the day are spent after ten rounds, so Bob goes on. With his sign-up mail, 1 +
  // 14 × 20 = 281 have been sent, and another 20 would make 301.
  for (let round = 0; round < 15; round++) statuses.push((await inviteTwenty(round < 10 ? ada : bob, round)).status);
  // The mail for Bob's own sign-up counts too.
  expect(statuses).toEqual([...Array(14).fill(200), 429]);
  // One at a time, these fill the rest of the hour, from 281 up to 300.
  for (let index = 0; index < 19; index++) await invite([`last${index}@example.com`], bob);

  // The sign-up succeeds although its verification mail is held back. Asking for that mail
  // outright is refused, while a password reset still gets through.
  const eve = await service.signUp();
  expect(await getMailsTo(service.origin, eve.email)).toEqual([]);
  const askAgain = async () => (await service.request('auth/email/request-verification', eve)).status;
  expect(await askAgain()).toBe(429);
  await service.request('auth/password/reset', { body: { email: eve.email } });
  expect(await getMailsTo(service.origin, eve.email)).toHaveLength(1);

  // The hour has passed, so the same request is granted.
  vi.advanceTimersByTime(HOUR);
  expect(await askAgain()).toBe(200);
  vi.useRealTimers();
});

it('leads a guest who signs up on a published board back to it, by the link alone', async () => {
  const publicBoardId = service.seed.add('BOARD', ada.homeId);
  const permissionId = service.seed.publish(publicBoardId).id;

  const guest = await service.signUp({ publicBoardId, permissionId });
  // The link on the home board carries the permission id, and the account has no rights of its own
  // on the board.
  expect(getHomeLinks(guest)).toEqual([{ linkTo: publicBoardId, permissionId }]);
  expect(getValue(guest, publicBoardId)).toBe(0);
  // Coming from a board inside the published one, the guest is led to the published board itself.
  const inside = await service.signUp({ publicBoardId: service.seed.add('BOARD', publicBoardId), permissionId });
  expect(getHomeLinks(inside)).toEqual([{ linkTo: publicBoardId, permissionId }]);
  // The home board lies outside what was published, so this permission id brings no link to it.
  expect(getHomeLinks(await service.signUp({ publicBoardId: ada.homeId, permissionId }))).toEqual([]);
});
