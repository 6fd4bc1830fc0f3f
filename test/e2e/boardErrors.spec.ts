import { expect } from '@playwright/test';
import { TRASH_ROUTE } from '#common/api/trashApi.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { enter } from './accounts.ts';
import { readSnapshot, waitUntilCached } from './localCache.ts';
import { clickAway } from './noteJourney.ts';
import { RECONNECTION } from './offlineFixtures.ts';
import { followRoute } from './pageSteps.ts';
import { addNote, getNote, storeToken, test, visitBoard } from './scene.ts';

test.use({ serviceWorkers: 'allow' });

test('somebody who has lost both of the last two boards is led home', async ({ page, scene }) => {
  const { owner, boardId: outerId, seed } = scene;
  const innerId = seed.add('BOARD', outerId, { content: { title: 'Tool shed' } });
  const stranger = await scene.signUp();
  await enter(page, scene.origin, owner);
  await waitUntilCached(page);
  let lastVisit = 0;
  for (const [id, title] of [
    [outerId, /Courtyard garden/],
    [innerId, /Tool shed/],
  ] as const) {
    lastVisit = Date.now();
    await followRoute(page, `/${id}`);
    await expect(page).toHaveTitle(title);
  }
  await expect.poll(async () => (await readSnapshot(page))?.timestamp).toBeGreaterThan(lastVisit);

  seed.change(outerId, { location: onCanvas(stranger.homeId), acl: {} });
  seed.change(innerId, { acl: {} });
  await page.reload();

  await expect(page.getByRole('alertdialog')).toBeVisible();
  await expect(page.locator('.workspace-root-board')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL(new RegExp(`/${owner.homeId}`));
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});

test('an element that cannot be drawn costs only its own place, and can be deleted', async ({ page, scene }) => {
  const { boardId, seed, stores } = scene;
  const brokenId = seed.add('CARD', boardId, {
    location: onCanvas(boardId, 60, 4),
    content: { textContent: { type: 'doc', content: [null] } } as never,
  });
  await visitBoard(page, scene);

  const tile = page.getByRole('alert').filter({ hasText: 'Something went wrong within this card' });
  await tile.getByRole('heading').click();
  await page.keyboard.press('Delete');
  await expect(tile).toHaveCount(0);
  await expect.poll(() => stores.elements.getRow(brokenId)?.state).not.toBe('PRESENT');
});

test('what was written offline into a note that somebody has deleted for good can be kept as a new one', async ({
  page,
  scene,
}) => {
  const { owner, boardId, origin, seed } = scene;
  const id = addNote(scene, 'Oak', 30, 20);
  const gardener = await scene.signUp();
  seed.grant(boardId, gardener.userId, 15);
  const line = await startFaultyProxy(Number(new URL(origin).port));
  await storeToken(page, owner.token);
  await page.goto(`${line.origin}/${boardId}`);
  await getNote(page, 'Oak').dblclick();
  await expect(page.locator('.Card [contenteditable=true]')).toBeFocused();
  await page.keyboard.press('ControlOrMeta+End');
  line.cut();
  await page.keyboard.insertText(' and elm');
  await clickAway(page);

  const { socket, send } = await connectSocket(origin, gardener);
  const location = { parentId: `${boardId}-trash`, section: 'TRASH' };
  await send({ type: ELEMENT_MOVE_MULTI, moves: [{ id, location }], sync: true });
  socket.close();
  await scene.request(TRASH_ROUTE, { token: gardener.token, method: 'DELETE' });
  line.mend();

  const notice = page.getByRole('alertdialog');
  await expect(notice).toContainText('Oak and elm', RECONNECTION);
  await page.reload();
  await expect(notice).toContainText('Oak and elm');
  await page.keyboard.press('Escape');
  await notice.getByRole('button', { name: 'Keep as a new note' }).click();
  await expect(getNote(page, 'Oak and elm')).toHaveClass(/selected/);
  await expect.poll(() => scene.stores.elements.getChildren(boardId).length).toBe(2);
  await line.dispose();
});
