import { type Browser, expect, type Page } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getMailedLink, signUpVerified, verifyByLink } from '#server/testing/apiClient.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { submitLogin } from './accounts.ts';
import { RECONNECTION } from './offlineFixtures.ts';
import { die, followRoute, getBox, hide } from './pageSteps.ts';
import { addNote, getNote, type Scene, storeToken, test, visitBoard } from './scene.ts';

async function openShareModal(page: Page, { owner, boardId }: Scene) {
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}`);
  await page.getByRole('button', { name: 'Share', exact: true }).click();
  return page.getByRole('dialog', { name: 'Share this board' });
}

async function openInOtherBrowser(browser: Browser, url: string, token?: string) {
  const page = await browser.newPage();
  if (token) await storeToken(page, token);
  await page.goto(url);
  return page;
}

test('the owner verifies their address, invites a reader, makes them an editor and removes them', async ({
  page,
  browser,
  scene,
}) => {
  const reader = await signUpVerified(scene.origin);
  const pondId = scene.seed.add('BOARD', scene.boardId, { content: { title: 'Pond' } });
  addNote({ ...scene, boardId: pondId }, 'Frogs', 4, 4);
  const modal = await openShareModal(page, scene);

  await modal.getByRole('button', { name: /Invite with a message/ }).click();
  await expect(page.getByRole('heading', { name: 'Please verify your email' })).toBeVisible();
  await verifyByLink(await getMailedLink(scene.origin, scene.owner.email), scene.owner);
  await page.getByLabel('Recipients').fill(reader.email);
  await page.getByLabel('Access').selectOption('Can view');
  await page
    .getByRole('dialog', { name: /^Invite people/ })
    .getByRole('button', { name: 'Send invite' })
    .click();
  await page.getByRole('button', { name: 'OK' }).click();

  const other = await openInOtherBrowser(browser, (await getMailedLink(scene.origin, reader.email)).href, reader.token);
  await expect(other.locator('.BoardPermissionToast')).toHaveText('Read only');
  await expect(page.locator('.HeaderShareAvatars .active')).toBeVisible();

  await page.getByRole('button', { name: 'Share', exact: true }).click();
  const control = modal.getByRole('listitem').filter({ hasText: reader.email }).getByRole('button');
  await expect(control).toHaveAccessibleDescription(/^Change access of Ada/);
  await control.click();
  await page.getByRole('button', { name: 'Give Ada full edit access' }).click();
  await expect(other.getByRole('button', { name: 'Share', exact: true })).toBeVisible();
  await expect(other.locator('.BoardPermissionToast')).toHaveCount(0);
  const visitPond = async () => {
    await followRoute(other, `/${pondId}`);
    await expect(getNote(other, 'Frogs')).toBeVisible();
  };
  await visitPond();
  await followRoute(other, `/${scene.boardId}`);
  await expect(getNote(other, 'One tree')).toBeVisible();

  await control.click();
  await page.getByRole('button', { name: 'Remove Ada from this board' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(control).toHaveText('Blocked');
  await expect(other.getByRole('alertdialog')).toBeVisible();
  await expect(getNote(other, 'One tree')).toHaveCount(0);

  await control.click();
  await page.getByRole('button', { name: 'Unblock Ada' }).click();
  await expect(getNote(other, 'One tree')).toBeVisible();
  await expect(other.getByRole('alertdialog')).toHaveCount(0);
  await visitPond();
  await other.close();
});

test('on a laptop with a touch screen, a click on the button leaves the field to the next invite', async ({
  browser,
  scene,
}) => {
  await verifyByLink(await getMailedLink(scene.origin, scene.owner.email), scene.owner);
  const modal = await openShareModal(await browser.newPage({ hasTouch: true, baseURL: scene.origin }), scene);
  for (const address of ['ines@example.com', 'omar@example.com']) {
    await expect(modal.getByRole('combobox')).toBeFocused();
    await modal.page().keyboard.type(address);
    await modal.getByRole('button', { name: 'Send invite' }).click();
    await expect(modal.getByRole('listitem').filter({ hasText: address })).toBeVisible();
  }
});

test('an invite that is sent before the address is verified leaves as soon as it is', async ({ page, scene }) => {
  const modal = await openShareModal(page, scene);
  const field = modal.getByRole('combobox', { name: 'Name or email address' });
  const request = page.getByRole('dialog', { name: 'Please verify your email' });
  await expect(field).toBeFocused();
  await page.keyboard.type('ines@example.com');
  await page.keyboard.press('Enter');
  await request.getByRole('button', { name: 'Close' }).click();
  await expect(modal.getByText('Verify your email address to send this invite')).toBeVisible();
  await expect(field).toHaveValue('ines@example.com');

  await field.press('Enter');
  await expect(request).toBeVisible();
  await verifyByLink(await getMailedLink(scene.origin, scene.owner.email), scene.owner);
  const invited = modal.getByRole('listitem').filter({ hasText: 'ines@example.com' });
  await expect(invited).toBeVisible();
  await expect(request).toBeHidden();
  await expect(field).toHaveValue('');
  const [{ y, height }, hint] = [
    await getBox(invited),
    await getBox(modal.locator('.BoardEditorsSection > .OutboxHint')),
  ];
  expect(hint.y - y - height).toBeGreaterThan(8);
});

for (const isOffline of [false, true]) {
  const when = isOffline ? 'once the page is online again' : 'at once';
  test(`a board that is shared with an unproven address says so, and opens ${when} when it is proven`, async ({
    page,
    scene,
  }) => {
    const { owner, boardId, stores, request } = scene;
    const line = await startFaultyProxy(Number(new URL(scene.origin).port));
    stores.users.update(owner.userId, { isEmailVerified: true });
    const invited = await scene.signUp();
    const verificationLink = await getMailedLink(scene.origin, invited.email);
    await request(`elements/${boardId}/share`, { token: owner.token, body: { addNewUserEmails: [invited.email] } });

    await storeToken(page, invited.token);
    await page.goto(`${line.origin}/${boardId}`);
    const notice = page.getByRole('alertdialog');
    await expect(notice).toContainText('please verify the address');
    await expect(notice.getByRole('button', { name: 'Send it again' })).toBeVisible();
    // The page hears of its new rights once its socket is open.
    await expect.poll(() => stores.history.getVisits(invited.homeId)).toHaveLength(1);

    if (isOffline) {
      line.cut();
      await expect(page.getByText('Trying to reconnect...')).toBeVisible(RECONNECTION);
    }
    await verifyByLink(verificationLink, invited);
    if (isOffline) line.mend();
    await expect(getNote(page, 'One tree')).toBeVisible(RECONNECTION);
    await expect(notice).toHaveCount(0);
    await line.dispose();
  });
}

test('who is invited by another address logs in, and takes the board into that account', async ({ page, scene }) => {
  scene.stores.users.update(scene.owner.userId, { isEmailVerified: true });
  const body = { addNewUserEmails: ['second@example.com'] };
  await scene.request(`elements/${scene.boardId}/share`, { token: scene.owner.token, body });
  const guest = await signUpVerified(scene.origin);

  await page.goto((await getMailedLink(scene.origin, 'second@example.com')).href);
  await page.getByRole('link', { name: 'Log in' }).click();
  await submitLogin(page, guest);
  await expect(page.getByText('The invitation was sent to')).toContainText('second@example.com');
  await page.getByRole('button', { name: 'Open the board with this account' }).click();
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test('a commenter leaves the board', async ({ page, browser, scene }) => {
  const commenter = await signUpVerified(scene.origin);
  scene.seed.grant(scene.boardId, commenter.userId, 9);
  const other = await openInOtherBrowser(browser, `${scene.origin}/${scene.boardId}`, commenter.token);
  const modal = await openShareModal(page, scene);
  other.on('dialog', (dialog) => dialog.accept());

  await other.getByRole('button', { name: 'Board menu' }).click();
  await other.getByRole('menuitem', { name: 'Leave this board' }).click();
  await expect(other).toHaveURL(new RegExp(commenter.homeId));
  await expect(modal.getByRole('listitem').filter({ hasText: commenter.email })).toHaveCount(0);
  await expect(other.getByRole('alertdialog')).toHaveCount(0);
  await other.close();
});

test('a link is published, protected, previewed and opened for editing', async ({ page, browser, scene }) => {
  const modal = await openShareModal(page, scene);
  await modal.getByText('Read-only link').click();
  const field = modal.getByLabel('Link', { exact: true });
  await expect(field).toHaveValue(/\?p=\w{11}$/);

  const guest = await openInOtherBrowser(browser, await field.inputValue());
  await expect(guest.getByRole('button', { name: 'Add a comment' })).toBeVisible();
  await expect(guest.locator('#element-tool-comment-thread')).toHaveCount(0);
  await expect(modal.getByText(/1 person\shas viewed this link/)).toBeVisible();
  await expect(guest).toHaveURL(/courtyard-garden/);
  await guest.mouse.click(900, 600);
  await expect(guest).toHaveURL(/app-register/);
  await guest.reload();
  await guest.getByRole('button', { name: 'Close' }).click();
  await expect(guest).toHaveURL(/courtyard-garden/);
  await guest.getByRole('link', { name: 'Sign up for free' }).click();
  await expect(guest).toHaveURL(/app-register/);
  await guest.reload();
  await guest.getByRole('button', { name: 'Close' }).click();
  await expect(guest).toHaveURL(/courtyard-garden/);

  await modal.getByText('Allow editing').click();
  await expect(modal.getByText('Editable link')).toBeVisible();
  await guest.reload();
  await expect(guest).toHaveURL(/app-register/);
  await guest.close();
  await modal.getByText('Allow editing').click();

  await modal.getByText('Require a password').click();
  await modal.getByLabel('Password', { exact: true }).fill('sesame');
  await modal.getByRole('button', { name: 'Set password' }).click();
  await expect(modal.getByRole('button', { name: 'Change password' })).toBeVisible();

  const address = await field.inputValue();
  await modal.getByText('Read-only link').click();
  await expect(field).toHaveCount(0);
  await expect(modal.getByText(/1 person\shas viewed this link/)).toBeVisible();
  await modal.getByText('Read-only link').click();
  await expect(modal.getByRole('status')).toContainText('The link has a new address');
  await expect(field).toHaveValue(/\?p=\w{11}$/);
  await expect(field).not.toHaveValue(address);
  await expect(modal.getByRole('button', { name: 'Change password' })).toBeVisible();

  await modal.getByRole('button', { name: 'Preview' }).click();
  await expect(modal).toHaveCount(0);
  await page.getByLabel('Password', { exact: true }).fill('sesame');
  await expect(page.locator('.CurrentBoardHeaderTitle, .BoardPermissionToast')).toHaveCount(0);
  await page.getByRole('button', { name: 'Unlock board' }).click();
  await expect(getNote(page, 'One tree')).toBeVisible();
  await expect(page.locator('.BoardPermissionToast')).toHaveText('Comment only');

  await page.getByRole('button', { name: 'Exit preview' }).click();
  await expect(page.getByRole('img', { name: 'Read-only link enabled' })).toBeVisible();
  await expect(page.locator('.Toast')).toHaveCount(0);
});

test('who follows a link on a board of their own sees the others at its end, is seen, and comes back there', async ({
  page,
  browser,
  scene,
}) => {
  const { seed, boardId, origin } = scene;
  const { token, homeId } = await scene.signUp();
  const url = `${origin}/${boardId}?p=${seed.publish(boardId).id}`;
  seed.add('LINK', homeId, { location: onCanvas(homeId, 4, 4), content: { url } });
  await visitBoard(page, scene);

  const other = await openInOtherBrowser(browser, `${origin}/${homeId}`, token);
  await other.locator('.LinkURL').click();
  await expect(getNote(other, 'One tree')).toBeVisible();
  for (const window of [page, other]) await expect(window.locator('.HeaderShareAvatars .active')).toBeVisible();
  await other.goto(origin);
  await expect(getNote(other, 'One tree')).toBeVisible();
});

test('a preview leads through an alias up to the home board, and out of it from there', async ({ page, scene }) => {
  const { seed, owner, boardId } = scene;
  const linkTo = seed.add('BOARD', owner.homeId, { content: { title: 'Shed' } });
  seed.add('ALIAS', boardId, { location: onCanvas(boardId, 60, 4), content: { linkTo } });
  await storeToken(page, owner.token);
  await page.goto(`/publish-preview/${boardId}`);

  await page.locator('.board-tile').dblclick();
  await expect(page.locator('.CurrentBoardHeaderTitle')).toHaveText('Shed');
  await page.getByRole('navigation', { name: 'Boards' }).getByRole('button', { name: 'Home' }).click();
  await expect(page).toHaveURL(new RegExp(`/publish-preview/${owner.homeId}`));
  await page.getByRole('button', { name: 'Exit preview' }).click();
  await expect(page).toHaveURL(new RegExp(`^${scene.origin}/${boardId}`));
});

test('a welcome message that is being written outlasts a reload, and the death of its page', async ({
  context,
  page,
  scene,
}) => {
  const getMessage = () => scene.stores.elements.get(scene.boardId)?.content?.welcomeMessage;
  const modal = await openShareModal(page, scene);
  await modal.getByText('Read-only link').click();
  await modal.getByText('Show a welcome message').click();
  const field = modal.getByRole('textbox', { name: 'Welcome message' });
  await expect(field).toBeFocused();
  await field.fill('Mind the paint');
  await page.reload();
  await expect.poll(getMessage).toBe('Mind the paint');

  await openShareModal(page, scene);
  await field.fill('Mind the wet paint');
  await hide(page);
  await die(page);
  await visitBoard(await context.newPage(), scene);
  await expect.poll(getMessage).toBe('Mind the wet paint');
});
