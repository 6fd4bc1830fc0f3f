import { range } from 'es-toolkit';
import { expect, it } from 'vitest';
import { SEND_INVITES_ROUTE } from '#common/api/mailApi.ts';
import { hashAtFullCost } from './testing/hashAtFullCost.ts';
import { startTestService } from './testing/testService.ts';

hashAtFullCost();

/** People come from many networks only behind a proxy, which names them. */
const BEHIND_PROXY = { url: 'http://boards.test', filesUrl: 'http://files.test' };
const from = (ip: string) => ({ 'X-Forwarded-For': ip });

it('lets somebody sign in while another network does so with many accounts', async ({ onTestFinished }) => {
  const service = await startTestService(BEHIND_PROXY);
  onTestFinished(service.close);
  const { email, password } = await service.signUp();
  const signIn = (ip: string, name = email) =>
    service.request('auth/login', { body: { email: name, password }, headers: from(ip) });

  let count = 0;
  const attack = range(16).map((at) => signIn('198.51.100.7', `eve${at}@example.com`).then(() => count++));
  await Promise.race(attack);
  expect((await signIn('203.0.113.5')).status).toBe(200);
  expect(count).toBeLessThan(8);
  await Promise.all(attack);
}, 60_000);

it('sends invitations for others when six accounts have sent all that they may', async ({ onTestFinished }) => {
  const service = await startTestService(BEHIND_PROXY);
  onTestFinished(service.close);
  const people = await Promise.all(range(7).map(() => service.signUp()));
  for (const { userId } of people) service.stores.users.update(userId, { isEmailVerified: true });
  const invite = (person: number, ip: string, at: number) => {
    const emails = range(20).map((each) => `${person}-${at}-${each}@example.com`);
    return service.request(SEND_INVITES_ROUTE, { ...people[person], body: { emails }, headers: from(ip) });
  };

  const statuses: number[] = [];
  for (const at of range(10))
    for (const person of range(6)) statuses.push((await invite(person, `198.51.100.${person}`, at)).status);
  expect(statuses).toContain(429);
  expect((await invite(6, '203.0.113.5', 0)).status).toBe(200);
  expect((await invite(6, '198.51.100.1', 1)).status).toBe(429);
}, 60_000);
