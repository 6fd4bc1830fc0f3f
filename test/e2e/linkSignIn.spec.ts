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
  await expect(page.getByText('Now you’re ready to add some content')).toBeVisible();
  await page.getByRole('button', { name: 'OK, got it' }).click();
  await page.getByText('Pear trees').click();
  await page.keyboard.press('Enter');
  await expect(page.locator('#canvas-viewport [contenteditable="true"]')).toBeFocused();
});
