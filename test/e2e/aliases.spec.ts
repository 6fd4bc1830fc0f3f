import { expect, type Page } from '@playwright/test';
import { LOGIN_ROUTE, type TokenResponse } from '#common/api/authApi.ts';
import { ELEMENT_MOVE_MULTI, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { hashPassword } from '#server/app/components/auth/passwords.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { expectCount, expectTrail, followBreadcrumb, getTile, getTileIcon } from './boardJourney.ts';
import { dragOntoTile, drop, moveDrag, startDrag } from './dragging.ts';
import { openInbox } from './inboxJourney.ts';
import { getNote, join, type Scene, storeToken, test } from './scene.ts';

const getAlias = (page: Page) => page.locator('.Board').filter({ has: page.getByRole('img', { name: 'Shortcut' }) });
const getAliasIcon = (page: Page) => getAlias(page).locator('.BoardIconView');

const addAlias = ({ seed, boardId }: Scene, linkTo: string, originalTitle: string, x: number) =>
  seed.add('ALIAS', boardId, { location: onCanvas(boardId, x, 20), content: { linkTo, originalTitle } });

const addBoard = ({ seed, boardId }: Scene, title: string) =>
  seed.add('BOARD', boardId, { location: onCanvas(boardId, 50, 4), content: { title } });

test.beforeEach(({ page, scene }) => storeToken(page, scene.owner.token));

test('a shortcut follows its board, takes drops for it and opens it', async ({ page, scene }) => {
  const pondId = addBoard(scene, 'Pond');
  await page.goto(`/${scene.boardId}`);
  await getTileIcon(page, 'Pond').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Create shortcut' }).click();
  await expect(getAlias(page)).toHaveClass(/selected/);

  const { socket, send } = await connectSocket(scene.origin, scene.owner);
  await send({ type: ELEMENT_UPDATE, updates: [{ id: pondId, changes: { title: 'Lily pond' } }], sync: true });
  socket.close();
  await expect(getAlias(page)).toContainText('Lily pond');

  await getAlias(page).getByText('Lily pond').click();
  await page.keyboard.type('Frogs');
  await page.keyboard.press('Enter');
  await dragOntoTile(page, getNote(page, 'One tree'), getAliasIcon(page));
  await expectCount(page, 'Frogs', '1 card');
  await expectCount(page, 'Lily pond', '1 card');

  await getAliasIcon(page).dblclick();
  await expect(page).toHaveURL(new RegExp(`/${pondId}/`));
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test('a shortcut to a trashed board says so, opens it for reading, and brings it back to its place', async ({
  page,
  scene,
}) => {
  const { stores, boardId } = scene;
  const pondId = addBoard(scene, 'Pond');
  addAlias(scene, pondId, 'Pond', 20);
  const place = stores.elements.get(pondId)?.location;
  await page.goto(`/${boardId}`);
  await getTileIcon(page, 'Pond').first().click();
  await page.keyboard.press('Delete');
  await expect(getAlias(page)).toContainText('In the trash');

  await page.getByRole('button', { name: 'Trash', exact: true }).click();
  await page.getByRole('button', { name: 'Empty trash' }).click();
  await expect(page.getByRole('alert')).toContainText('Shortcuts still lead to Pond.');
  await page.getByRole('button', { name: 'Cancel' }).click();

  await getAliasIcon(page).dblclick();
  const toast = page.locator('.BoardPermissionToast');
  await expect(toast).toContainText('This board is in the trash');
  await expect(page.locator('#element-tool-card')).toHaveCount(0);
  await toast.getByRole('button', { name: 'Restore' }).click();
  await expect(page.locator('#element-tool-card')).toBeVisible();
  await expect.poll(() => stores.elements.get(pondId)?.location).toMatchObject(place ?? {});
});

test('an export shows a shortcut to a board elsewhere as its maker sees it', async ({ page, browser, scene }) => {
  const { seed, boardId, owner, origin } = scene;
  const shed = seed.add('BOARD', owner.homeId);
  const pond = seed.add('BOARD', shed, { location: onCanvas(shed), content: { title: 'Lily pond' } });
  addAlias(scene, pond, 'Pond', 20);
  await page.goto(`/preview/${boardId}`);
  await expect(getAlias(page)).toHaveText('Lily pond0 cards');

  const colleague = await join(browser, scene, 'Ravi');
  await colleague.goto(`${origin}/preview/${boardId}`);
  await expect(getAlias(colleague)).toHaveText('PondAccess denied');
});

test('a board does not get inside itself through a shortcut, by hand or by request', async ({ page, scene }) => {
  const { seed, stores, boardId } = scene;
  const pondId = addBoard(scene, 'Pond');
  const columnId = seed.add('COLUMN', seed.add('BOARD', pondId));
  const islandId = seed.add('BOARD', columnId, { location: inList(columnId), content: { title: 'Island' } });
  const aliasId = addAlias(scene, islandId, 'Island', 20);
  await page.goto(`/${boardId}`);
  await expectCount(page, 'Island', '0 cards');

  await startDrag(page, getTileIcon(page, 'Pond'));
  await moveDrag(page, getAliasIcon(page));
  await expect(page.locator('.BoardDropTarget.hovered')).toHaveCount(0);
  await drop(page);
  await expect(getTile(page, 'Pond')).toBeVisible();

  const { socket, send } = await connectSocket(scene.origin, scene.owner);
  for (const parentId of [islandId, aliasId]) {
    const moves = [{ id: pondId, location: onCanvas(parentId) }];
    expect((await send({ type: ELEMENT_MOVE_MULTI, moves, sync: true })).status).toBe(400);
  }
  socket.close();
  expect(stores.elements.get(pondId)?.location?.parentId).toBe(boardId);
});

test('shortcuts to a board that is gone and to a closed one lead back, one after the other', async ({
  page,
  scene,
}) => {
  const { seed, boardId } = scene;
  const goneId = addBoard(scene, 'Gone');
  seed.move(goneId, boardId, 'DELETED');
  addAlias(scene, goneId, 'Old pond', 4);
  addAlias(scene, seed.add('BOARD', (await scene.signUp()).homeId), 'Next door', 20);
  await page.goto(`/${boardId}`);
  await expect(getTile(page, 'Next door')).toContainText('Access denied');

  for (const title of ['Old pond', 'Next door', 'Old pond']) {
    await getTileIcon(page, title).dblclick();
    await expect(page.getByRole('alertdialog')).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(page).toHaveURL(new RegExp(`/${boardId}`));
  }
  await getNote(page, 'One tree').click();
  await expect(getNote(page, 'One tree')).toHaveClass(/selected/);
});

test('a protected board opens by its password, and can be saved to the home board', async ({
  page,
  scene,
  browser,
}) => {
  const link = scene.seed.publish(scene.boardId, { passwordHash: await hashPassword('sesame') });
  const visitor = await scene.signUp();
  async function enterPassword(tab: Page, password: string) {
    await tab.getByLabel('Password', { exact: true }).fill(password);
    await tab.getByRole('button', { name: 'Unlock board' }).click();
  }

  await storeToken(page, visitor.token);
  await page.goto(`/${scene.boardId}?p=${link.id}`);
  await enterPassword(page, 'barley');
  await expect(page.getByRole('alert')).toHaveText('The password is incorrect');
  await expect(page.getByLabel('Password', { exact: true })).toBeFocused();
  await enterPassword(page, 'sesame');
  await expect(getNote(page, 'One tree')).toBeVisible();

  await page.getByRole('button', { name: 'Save to Home' }).click();
  await expectTrail(page, ['Home', 'Courtyard garden']);
  await followBreadcrumb(page, 'Home');
  await openInbox(page);
  await expect(getAlias(page)).toContainText('1 card');
  await expect.poll(() => scene.stores.elements.getRowsLinkingTo(scene.boardId)).toHaveLength(1);

  // Other browsers have only the shortcut to go by. The password holds for the session that gave it.
  async function openHome(token = '') {
    const tab = await browser.newPage({ baseURL: scene.origin });
    await storeToken(tab, token);
    await tab.goto(`/${visitor.homeId}`);
    return tab;
  }
  const sameSession = await openHome(visitor.token);
  await expect(getAlias(sameSession)).toContainText('1 card');
  await sameSession.close();

  const { email, password } = visitor;
  const login = await scene.request<TokenResponse>(LOGIN_ROUTE, { body: { email, password } });
  const other = await openHome(login.body.token);
  await expect(getAlias(other)).toContainText('Protected');
  await getAliasIcon(other).dblclick();
  await enterPassword(other, 'sesame');
  await expect(getNote(other, 'One tree')).toBeVisible();
  await other.close();
});
