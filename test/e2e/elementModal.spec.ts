import { devices, expect } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { submitLogin, waitForBoard } from './accounts.ts';
import { addNote, getNote, getSelectedNotes, storeToken, test, visitBoard } from './scene.ts';

test("opens an element's address over its own board, whose keys rest until the modal is closed", async ({
  page,
  scene,
}) => {
  const noteId = addNote(scene, 'Bench', 50, 10);
  await storeToken(page, scene.owner.token);
  await page.goto(`/element/${noteId}`);

  await expect(page.getByRole('alertdialog')).toContainText('This element cannot be displayed in full screen');
  await expect(getSelectedNotes(page)).toHaveText('Bench');
  await page.keyboard.press('Delete');
  await page.keyboard.press('Escape');

  await expect(page).toHaveURL(`/${scene.boardId}/courtyard-garden`);
  await expect(getNote(page, 'Bench')).toBeVisible();
  // The modal leaves no step behind that would open it again.
  await page.goBack();
  await expect(page).toHaveURL('about:blank');
});

test('however often it is told to close, the board behind stays', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 50, 4), content: { title: 'Plan' } });
  await storeToken(page, owner.token);
  await page.goto(`/${owner.homeId}`);
  await visitBoard(page, scene);
  await page.locator('.Document .icon-container').dblclick();
  const dialog = page.getByRole('dialog', { name: 'Plan' });
  await expect(dialog.getByRole('textbox')).toBeFocused();

  await page.mouse.dblclick(20, 450);
  await expect(dialog).toHaveCount(0);
  await expect(page).toHaveURL(new RegExp(boardId));
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test('says that an element is gone, and leads home', async ({ page, scene }) => {
  await storeToken(page, scene.owner.token);
  await page.goto('/element/1aaaaaaaaaaaaa');

  await expect(page.getByRole('alertdialog')).toContainText('This element could not be found');
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(new RegExp(`/${scene.owner.homeId}`));
});

test('says that the request has failed, and tries again', async ({ page, scene }) => {
  await storeToken(page, scene.owner.token);
  // A new connection would try again by itself.
  await page.routeWebSocket(/./, () => {});
  await page.route(/\/api\/elements\?/, (route) => route.abort());
  await page.goto(`/element/${addNote(scene, 'Bench', 50, 10)}`);
  await expect(page.getByRole('alertdialog')).toContainText('This element could not be loaded');

  await page.unrouteAll();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(getNote(page, 'Bench')).toBeVisible();
});

test('refuses a stranger by name, and opens for the account that may see it', async ({ page, scene }) => {
  const stranger = await scene.signUp();
  await page.goto('/login');
  await submitLogin(page, stranger);
  await waitForBoard(page);
  await page.goto(`/element/${addNote(scene, 'Bench', 50, 10)}`);

  await expect(page.getByRole('alertdialog')).toContainText("You don't have permission to view this element");
  await expect(page.getByRole('alertdialog')).toContainText(stranger.email);
  await page.getByText('Log in as someone else').click();
  await submitLogin(page, scene.owner);
  await expect(page).toHaveURL(/\/element\//);
  await expect(getNote(page, 'Bench')).toBeVisible();
});

test('lets a guest in by a link, and offers a sign-in without one', async ({ page, scene }) => {
  const noteId = addNote(scene, 'Bench', 50, 10);
  await page.goto(`/element/${noteId}?p=${scene.seed.publish(scene.boardId).id}`);
  await expect(page.getByRole('alertdialog')).toContainText('This element cannot be displayed in full screen');
  await expect(getNote(page, 'Bench')).toBeVisible();

  await page.goto(`/element/${noteId}`);
  await page.getByRole('alertdialog').getByText('Log in', { exact: true }).click();
  await expect(page).toHaveURL(/\/login/);
});

test('shows a preview without the workspace', async ({ page, scene }) => {
  await storeToken(page, scene.owner.token);
  await page.goto(`/preview/element/${addNote(scene, 'Bench', 50, 10)}`);

  await expect(page.locator('.ElementModalPreview .NoModalComponentElementModal')).toBeVisible();
  await expect(page.locator('.Workspace')).toHaveCount(0);
});

test('a document that is too long for its window takes what is typed into it from the first letter on', async ({
  page,
  scene,
}) => {
  const textContent = convertSimpleStringToTiptapContent(`${'Oak\n'.repeat(80)}Ash`);
  const location = onCanvas(scene.boardId, 60, 10);
  scene.seed.add('DOCUMENT', scene.boardId, { location, content: { title: 'Plan', textContent } });
  await visitBoard(page, scene);
  const text = page.locator('#document-modal-content');

  // The code of its window is still on its way.
  await page.locator('.Document .icon-container').dblclick();
  await page.keyboard.type('es and elm');
  await expect(text).toContainText('Ashes and elm');

  await page.keyboard.press('Escape');
  await expect(text).toBeHidden();
  await page.keyboard.press(' ');
  await expect(text).toBeFocused();
  await page.keyboard.type('s');
  await expect(text).toContainText('Ashes and elms');
});

test.describe('on a tablet', () => {
  const { defaultBrowserType: _, ...tablet } = devices['iPad Pro 11 landscape'];
  test.use(tablet);

  test('the text tools of a document stay above the keyboard', async ({ page, scene }) => {
    const location = onCanvas(scene.boardId, 40, 4);
    const id = scene.seed.add('DOCUMENT', scene.boardId, { location, content: { title: 'Plan' } });
    await storeToken(page, scene.owner.token);
    await page.goto(`/element/${id}`);
    const tools = page.getByRole('toolbar', { name: 'Text tools' });
    await expect(tools.getByRole('button', { name: 'Center' })).toBeVisible();

    const getBottomWithKeyboard = () =>
      tools.evaluate((node) => {
        dispatchEvent(Object.assign(new Event('keyboardDidShow'), { keyboardHeight: 420 }));
        return node.getBoundingClientRect().bottom;
      });
    await expect.poll(getBottomWithKeyboard).toBeLessThan(tablet.viewport.height - 420);
  });
});
