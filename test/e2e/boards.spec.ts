import { expect, type Page } from '@playwright/test';
import { range } from 'es-toolkit';
import { ELEMENT_CREATE, ELEMENT_DELETE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { makeNewId } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import {
  expectCount,
  expectTrail,
  followBreadcrumb,
  getTile,
  getTileIcon,
  getTrail,
  openBoard,
} from './boardJourney.ts';
import { drag, drop, keepBoardsShut, moveDrag, startDrag } from './dragging.ts';
import { getBox, holdCode } from './pageSteps.ts';
import { getNote, storeToken, test } from './scene.ts';

const onCanvas = (parentId: string, x: number, y: number) =>
  ({ parentId, section: 'CANVAS', position: { x, y, score: 1 } }) as const;
const board = (title: string, parentId: string) => ({ content: { title }, location: onCanvas(parentId, 50, 4) });
const getHeading = (page: Page) => page.locator('.CurrentBoardHeaderTitle');

test.beforeEach(({ page, scene }) => storeToken(page, scene.owner.token));

test('a board opens without waiting for the service, and then catches up', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const pondId = seed.add('BOARD', boardId, board('Pond', boardId));
  seed.add('CARD', pondId);
  await page.goto('/');
  await expectCount(page, 'Courtyard garden', '1 board, 1 card');

  const { promise: released, resolve: release } = Promise.withResolvers<void>();
  await page.context().route('**/elements/boards*', (route) => released.then(() => route.continue()));
  await openBoard(page, 'Courtyard garden');
  await expect(getNote(page, 'One tree')).toBeVisible();
  await expect(getTile(page, 'Pond').getByText('0 cards'), 'no count before its contents').toHaveCSS('opacity', '0');

  release();
  await expectCount(page, 'Pond', '1 card');

  await followBreadcrumb(page, 'Home');
  seed.add('CARD', pondId);
  await openBoard(page, 'Courtyard garden');
  await expectCount(page, 'Pond', '2 cards');
});

test("a tile's name is whole at the left edge of its board", async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const content = { title: 'Everything about the pond' };
  seed.add('BOARD', boardId, { content, location: onCanvas(boardId, 0, 30) });
  await page.goto(`/${boardId}`);
  const name = await getBox(getTile(page, content.title).getByText(content.title));
  const canvas = await getBox(page.locator('#canvas-viewport'));
  expect(name.x).toBeGreaterThanOrEqual(canvas.x);
});

test('a board that somebody else moves in, or makes anew, shows what it holds', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  const shedId = seed.add('BOARD', seed.add('BOARD', seed.add('BOARD', owner.homeId)), { content: { title: 'Shed' } });
  seed.add('CARD', shedId);
  await page.goto(`/${boardId}`);
  await expect(getNote(page, 'One tree')).toBeVisible();
  await page.waitForLoadState('networkidle');

  const { socket, send } = await connectSocket(scene.origin, owner);
  await send({ type: ELEMENT_MOVE_MULTI, moves: [{ id: shedId, location: onCanvas(boardId, 50, 4) }], sync: true });
  await expectCount(page, 'Shed', '1 card');

  const pond = { id: makeNewId(), elementType: 'BOARD', ...board('Pond', boardId), sync: true };
  for (let time = 0; time < 2; time++) {
    await send({ type: ELEMENT_CREATE, ...pond });
    await expectCount(page, 'Pond', '0 cards');
    await send({ type: ELEMENT_DELETE, ...pond, knownWork: ['Pond'] });
    await expect(getTile(page, 'Pond')).toHaveCount(0);
  }
  socket.close();
});

test('a resting drag opens boards, and one undo takes back the move and the way', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const pondId = seed.add('BOARD', boardId, board('Pond', boardId));
  seed.add('BOARD', pondId, { ...board('Fish', pondId), location: onCanvas(pondId, 70, 4) });
  await page.goto(`/${boardId}`);

  await startDrag(page, getNote(page, 'One tree'));
  for (const title of ['Pond', 'Fish']) {
    await moveDrag(page, getTileIcon(page, title));
    await expect(getHeading(page)).toHaveText(title);
  }
  await moveDrag(page, { x: 500, y: 500 });
  await drop(page);
  await expect(getNote(page, 'One tree')).toBeVisible();

  await page.keyboard.press('ControlOrMeta+z');
  await expect(getHeading(page)).toHaveText('Courtyard garden');
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test('Escape at once ends a drag that has opened a board', async ({ page, scene }) => {
  scene.seed.add('BOARD', scene.boardId, board('Pond', scene.boardId));
  await page.goto(`/${scene.boardId}`);
  await startDrag(page, getNote(page, 'One tree'));
  await moveDrag(page, getTileIcon(page, 'Pond'));
  await expect(getHeading(page)).toHaveText('Pond');

  await page.keyboard.press('Escape');
  await expect(page.locator('.WorkspaceDragLayer')).toHaveCount(0);
});

test('a long trail folds into a menu whose entries take drops', async ({ page, scene }) => {
  const { seed } = scene;
  let parentId = scene.boardId;
  for (let level = 1; level <= 12; level++) parentId = seed.add('BOARD', parentId, board(`Level ${level}`, parentId));
  seed.add('CARD', parentId, { location: onCanvas(parentId, 4, 4) });
  await page.goto(`/${parentId}`);
  const target = getTrail(page).getByRole('link', { name: 'Courtyard garden' });
  const menuButton = page.getByRole('button', { name: 'More boards' });

  await startDrag(page, page.locator('.CanvasElement .Card'));
  await expect(target).toBeHidden();
  await moveDrag(page, menuButton);
  await target.waitFor();
  const letBoardsOpen = await keepBoardsShut(page);
  await moveDrag(page, target);
  await drop(page);
  await letBoardsOpen();
  await expect(page.locator('.CanvasElement .Card')).toHaveCount(0);
  await expect(target).toBeHidden();

  await menuButton.click();
  await target.click();
  await expectTrail(page, ['Home', 'Courtyard garden']);
  await followBreadcrumb(page, 'Home');
  await expectCount(page, 'Courtyard garden', '1 board, 2 cards');
});

test('beside the list of the sidebar a drag leaves its boards to the favourites', async ({ page, scene }) => {
  const { seed, owner, boardId, stores } = scene;
  stores.users.update(owner.userId, { flags: { favouritesSidebarPrototype: true } });
  seed.add('BOARD', boardId, board('Pond', boardId));
  await page.goto(`/${boardId}`);

  await getNote(page, 'One tree').click();
  await getTileIcon(page, 'Pond').click({ modifiers: ['Shift'] });
  await drag(page, getNote(page, 'One tree'), page.getByRole('navigation', { name: 'Your boards' }));
  await expect(page.getByRole('link', { name: 'Pond' })).toBeVisible();
  await expect(getTile(page, 'Pond')).toHaveCount(0);
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test('a board behind a link has its name and its count in the lists of the sidebar', async ({ page, scene }) => {
  const { seed, owner, boardId, stores } = scene;
  stores.users.update(owner.userId, { flags: { favouritesSidebarPrototype: true } });
  const { sharedRootId, favouriteBoardsRootId } = stores.users.get(owner.userId) ?? {};
  const { homeId } = await scene.signUp();
  function addLink(parentId = '', title = '') {
    const linkTo = seed.add('BOARD', homeId, { content: { title } });
    const content = { linkTo, permissionId: seed.publish(linkTo).id };
    seed.add('ALIAS', parentId, { location: { parentId, section: 'INBOX' }, content });
  }
  addLink(sharedRootId, 'Pond');
  addLink(favouriteBoardsRootId, 'Shed');
  await page.goto(`/${boardId}`);

  await expect(page.locator('.FavouriteBoard')).toHaveText('Shed');
  await page.getByRole('button', { name: 'Shared with you' }).click();
  await expect(page.getByRole('region', { name: 'Shared with you' }).locator('.ListElement')).toHaveText(
    /Pond.*0 cards/,
  );
});

test('a long archive is not fetched to its end when it is closed again', async ({ page, scene }) => {
  const { seed, owner, boardId, stores } = scene;
  stores.users.update(owner.userId, { flags: { favouritesSidebarPrototype: true } });
  const { archiveRootId: parentId = '' } = stores.users.get(owner.userId) ?? {};
  const ids = range(90).map(() => seed.add('BOARD', parentId, { location: { parentId, section: 'INBOX' } }));
  await page.goto(`/${boardId}`);
  await page.waitForLoadState('networkidle');

  const asked: string[] = [];
  page.on('request', (request) => asked.push(...ids.filter((id) => request.url().includes(id))));
  const letArrive = await holdCode(page, /elements\/boards/);
  const archive = page.getByRole('button', { name: 'Archive' });
  await archive.click();
  await expect.poll(() => asked.length).toBeGreaterThan(0);
  await archive.click();
  letArrive();
  await page.waitForLoadState('networkidle');
  expect(asked.length).toBeLessThan(ids.length);
});
