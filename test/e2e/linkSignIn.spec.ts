import { expect, test } from '@playwright/test';
import { readSettings } from '#server/settings.ts';
import { buildRegistration } from '#server/testing/apiClient.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { enter, submitLogin, submitRegistration } from './accounts.ts';

let service: TestService;
let boardUrl: string;

test.beforeEach(async () => {
  service = await startTestService({ pageDir: readSettings(process.env).pageDir });
  const { homeId, userId } = await service.signUp();
  const boardId = service.seed.add('BOARD', homeId, { content: { title: 'Garden' }, acl: { [userId]: 31 } });
  const location = { parentId: boardId, section: 'CANVAS', position: { x: 10, y: 10 } } as const;
  service.seed.add('CARD', boardId, { location, content: { textContent: 'Pear trees' } });
  boardUrl = `${service.origin}/${boardId}/garden?p=${service.seed.publish(boardId, { value: 15 }).id}`;
});
test.afterEach(() => service.close());

test('after a session has ended, signing in leads back to the board and its link', async ({ page }) => {
  const visitor = await service.signUp();
  await enter(page, service.origin, visitor);
  await page.goto(boardUrl);
  await expect(page.getByText('Pear trees')).toBeVisible();

  await service.request('auth/clear-session', visitor);
  await submitLogin(page, visitor);
  await expect(page.getByText('Pear trees')).toBeVisible();
  await expect(page).toHaveURL(boardUrl);
});

test('a board held only by an editing link stays open for editing when the window has forgotten the link', async ({
  browser,
}) => {
  const visitor = await service.signUp();
  const tool = '#element-tool-card';
  const first = await browser.newPage();
  await enter(first, service.origin, visitor);
  const isRecorded = () => service.stores.history.getViews(visitor.userId).some(({ permissionId }) => permissionId);
  await first.goto(boardUrl);
  await expect.poll(isRecorded).toBe(true);
  await first.context().close();

  // Another browser knows as little as a new build, which drops what the one before it has kept.
  const second = await browser.newPage();
  await enter(second, service.origin, visitor);
  await second.goto(boardUrl.replace(/\?.*/, ''));
  await expect(second.getByText('Pear trees')).toBeVisible();
  await expect(second.locator(tool)).toBeVisible();
  await second.context().close();
});

test('a guest who signs up on a board that links may edit goes on to edit it', async ({ page }) => {
  await page.goto(boardUrl);
  await expect(page.getByText('Pear trees')).toBeVisible();
  await page.mouse.click(900, 600);
  await expect(page.getByRole('heading', { name: 'Sign up to edit this board' })).toBeVisible();

  await submitRegistration(page, buildRegistration());
  await expect(page).toHaveURL(
    (url) =>
      url.searchParams.get('p') === new URL(boardUrl).searchParams.get('p') && !url.pathname.includes('register'),
  );
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByText("Now you're ready to add some content")).toBeVisible();
  await page.getByRole('button', { name: 'OK, got it' }).click();
  await page.getByText('Pear trees').click();
  await page.keyboard.press('Enter');
  await expect(page.locator('#canvas-viewport [contenteditable="true"]')).toBeFocused();
});
