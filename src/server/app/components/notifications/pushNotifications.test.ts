import { createPublicKey } from 'node:crypto';
import { range } from 'es-toolkit';
import { jwtVerify } from 'jose';
import { expect, vi } from 'vitest';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import { startPushBrowser } from '#server/testing/pushBrowser.ts';
import { batch, type Scene, it as sceneIt, update } from '#server/testing/sharedBoard.ts';

// The push service of these tests stands in for a public one.
vi.mock('../media/publicAddresses.ts', () => ({ isPublicAddress: () => true }));

type Browser = Awaited<ReturnType<typeof startPushBrowser>>;

const post = async ({ request, bob }: Scene, verb: 'register' | 'unregister', fields: object, { token } = bob) =>
  (await request(`notifications/push/${verb}`, { token, body: { subscriptionType: 'WEB', ...fields } })).status;

/** `browser` is Bob's, and has subscribed. */
const it = sceneIt.extend<{ browser: Browser }>({
  browser: async ({ scene }, use) => {
    const browser = await startPushBrowser();
    await post(scene, 'register', { subscription: browser.subscription });
    await use(browser);
    browser.close();
  },
});

const assignToBob = ({ ann, bob, seed, boardId }: Scene, textContent: string) =>
  ann.send(
    update(seed.add('TASK', boardId, { content: { textContent } }), { assignments: [{ assigneeId: bob.userId }] }),
  );

const getTexts = ({ received }: Browser) => received.map(({ message }) => message.body);
const getSubscriptions = ({ stores }: Scene) => stores.db.all('SELECT address FROM push_subscriptions');

it('tells a browser in words that only it can read, signed with the key that the page names', async ({
  scene,
  browser,
}) => {
  await assignToBob(scene, 'Water the ferns');
  await expect.poll(() => browser.received).toHaveLength(1);
  const [{ message, headers }] = browser.received;
  expect(message).toMatchObject({ body: expect.stringMatching(/^Ada .*\nWater the ferns$/) });
  expect(message.url).toContain(scene.boardId);

  const [, token = '', publicKey = ''] = headers.authorization?.match(/^vapid t=(.+), k=(.+)$/) ?? [];
  const point = Buffer.from(publicKey, 'base64url');
  const [x, y] = [point.subarray(1, 33), point.subarray(33)].map((part) => part.toString('base64url'));
  const { payload } = await jwtVerify(
    token,
    createPublicKey({ key: { kty: 'EC', crv: 'P-256', x, y }, format: 'jwk' }),
  );
  expect(payload.aud).toBe(browser.origin);
  expect(scene.stores.pushKeys.publicKey).toBe(publicKey);
});

const { ASSIGNMENTS } = COMMUNICATION_PREFERENCES;

it.for([
  [
    'what its reader has switched off',
    { settings: { pushPreferences: ~ASSIGNMENTS } },
    { settings: { pushPreferences: ASSIGNMENTS } },
  ],
  ['everything while the account is locked', { isLocked: true }, { isLocked: false }],
] as const)('leaves out %s', async ([, before, after], { scene, browser }) => {
  scene.stores.users.update(scene.bob.userId, before);
  await assignToBob(scene, 'Unwanted');
  await expect.poll(() => scene.stores.notifications.getUnviewed(scene.bob.userId)).toHaveLength(1);
  scene.stores.users.update(scene.bob.userId, after);
  await assignToBob(scene, 'Wanted');
  await expect.poll(() => getTexts(browser)).toEqual([expect.stringContaining('Wanted')]);
});

it('pushes one of many mentions that come at once in a thread, and lists them all', async ({ scene, browser }) => {
  const { ann, bob, boardId, newId, seed, stores } = scene;
  const threadId = seed.add('COMMENT_THREAD', boardId);
  const marks = [{ type: 'textMention', attrs: { userId: bob.userId, mentionKey: 'm' } }];
  const text = { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'text', text: '@Bob', marks }] }] };
  await ann.send(batch(...range(20).map(() => ({ type: 'COMMENTS_ADD', _id: `cm_${newId()}`, threadId, text }))));
  await expect.poll(() => stores.notifications.getUnviewed(bob.userId)).toHaveLength(20);

  // Each browser is told one thing after the other.
  await assignToBob(scene, 'Water the ferns');
  await expect.poll(() => getTexts(browser).join()).toContain('Water the ferns');
  expect(browser.received).toHaveLength(2);
});

it('forgets a browser whose push service no longer knows it, and keeps one that is only out of reach', async ({
  scene,
  browser,
}) => {
  for (const [status, kept] of [
    [503, 1],
    [410, 0],
  ]) {
    browser.answer.status = status;
    await assignToBob(scene, `Answered with ${status}`);
    await expect.poll(() => getTexts(browser).join()).toContain(status);
    await expect.poll(() => getSubscriptions(scene)).toHaveLength(kept);
  }
});

it('keeps a subscription until its owner takes it back or signs out there', async ({ scene, browser }) => {
  const { eve, bob, request } = scene;
  const web = { subscription: browser.subscription };
  await post(scene, 'register', { subscriptionType: 'APNS', deviceToken: 'a' });
  await post(scene, 'unregister', web, eve);
  expect(getSubscriptions(scene)).toHaveLength(2);
  await post(scene, 'unregister', web);
  expect(getSubscriptions(scene)).toEqual([{ address: 'a' }]);

  await post(scene, 'register', web);
  await request('auth/clear-session', { token: bob.token });
  expect(getSubscriptions(scene)).toEqual([]);
});

it('shows on request that it works, and refuses what nothing can be encrypted for', async ({ scene, browser }) => {
  const { subscription } = browser;
  await post(scene, 'register', { subscription, showSuccessNotification: true });
  await expect.poll(() => getTexts(browser)).toEqual(['Desktop notifications are on.']);

  const keys = { ...subscription.keys, p256dh: Buffer.alloc(65, 4).toString('base64url') };
  expect(await post(scene, 'register', { subscription: { ...subscription, keys } })).toBe(400);
  expect(await post(scene, 'register', {})).toBe(400);
});
