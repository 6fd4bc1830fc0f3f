import { buildRegistration } from '#server/testing/apiClient.ts';
import { submitLogin, waitForBoard } from './accounts.ts';
import { expect, test } from './fixtures.ts';
import {
  deleteTogether,
  expectBoard,
  expectFormattedNote,
  moveTogether,
  readBoard,
  registerAndArrive,
  reloadAndFindAllInPlace,
  signOutAndIn,
  writeFormattedNote,
  writeNote,
} from './noteJourney.ts';

test('a person signs up and arranges notes, and a second browser follows', async ({ page, browser, baseURL }) => {
  test.slow();
  const registration = buildRegistration();
  const second = await browser.newPage({ baseURL });
  const errors: Error[] = [];
  for (const each of [page, second]) each.on('pageerror', (error) => errors.push(error));
  const messages: string[] = [];
  second.on('websocket', (socket) => socket.on('framereceived', ({ payload }) => messages.push(String(payload))));
  const expectSecondToFollow = async () => expectBoard(second, await readBoard(page));

  await test.step('sign up, out and in', async () => {
    await page.goto('/register');
    await registerAndArrive(page, registration);
    await second.goto('/');
    await submitLogin(second, registration);
    await waitForBoard(second);
    await signOutAndIn(page, registration);
  });

  await test.step('write', async () => {
    await writeFormattedNote(page, { x: 300, y: 200 });
    await expectFormattedNote(second);
    await writeNote(page, 'Bench', { x: 300, y: 400 });
    await writeNote(page, 'Gate', { x: 700, y: 200 });
    await writeNote(page, 'Well', { x: 700, y: 400 });
    await expectSecondToFollow();
  });

  await test.step('move and delete', async () => {
    await moveTogether(page, ['Bench', 'Gate', 'Well']);
    await expectSecondToFollow();
    await deleteTogether(page, ['Gate', 'Well']);
    await expectSecondToFollow();
  });

  await test.step('reload', async () => {
    await reloadAndFindAllInPlace(page);
    await expectFormattedNote(page);
    await writeNote(second, 'From the other browser', { x: 700, y: 200 });
    await expectBoard(page, await readBoard(second));
  });

  const changes = messages.filter((message) => message.includes('"type":"ELEMENT_'));
  expect(changes.filter((change) => change.includes('"ELEMENT_CREATE"'))).toHaveLength(4);
  expect(changes, 'no change arrives twice').toEqual([...new Set(changes)]);
  expect(errors).toEqual([]);
  await second.close();
});
