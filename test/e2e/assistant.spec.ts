import { signUp } from '#server/testing/apiClient.ts';
import { enter } from './accounts.ts';
import { drag } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { getBox } from './pageSteps.ts';

test('ideas are dragged onto the board, built on, and found again after a reload', async ({ page, service }) => {
  const account = await signUp(service.origin);
  await page.setViewportSize({ width: 1400, height: 1100 });
  await enter(page, service.origin, account);

  const click = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const ideas = page.locator('.AiAssistantPopupResultElement');
  const canvas = page.locator('#canvas-viewport');

  async function waitForAnswer(lastIdea: string) {
    await expect(ideas.last()).toContainText(lastIdea);
    await expect(page.getByText('Build on these ideas')).toBeVisible();
  }

  await click('AI Ideas');
  await click('Plan a project');
  await expect(page.getByLabel('Prompt')).toBeFocused();
  await page.keyboard.type('a herb garden');
  await expect(page.getByRole('button', { name: 'Submit' }).locator('.Icon')).toHaveCSS('color', 'rgb(255, 255, 255)');
  await page.keyboard.press('Enter');
  await waitForAnswer('Ask three people');
  await drag(page, ideas.nth(1), { x: 1000, y: 300 });
  await expect(canvas).toContainText('Gather references for a herb garden');

  await click('Start over');
  await click('Suggest ideas for this board');
  await waitForAnswer('Collect five pictures');
  await drag(page, ideas.first(), { x: 1000, y: 500 });
  await expect(canvas.locator('.Card')).toHaveText('Explore three variations of “Gather references for a herb garden”');

  await page.reload();
  await click('AI Ideas');
  await click('History');
  await click('List the tasks for a herb garden');
  await click('Suggest a color palette for this');
  await expect(ideas.nth(5)).toContainText('Pine');

  await click('Leave feedback');
  await page.getByText('The formatting was incorrect').click();
  await click('Send feedback');
  await expect(page.getByText('Your feedback has been sent')).toBeVisible();
});

test('a history that cannot be shown leaves a message with room around it', async ({ page, service }) => {
  await page.route('**/ai/conversations?*', (route) =>
    route.fulfill({ json: { conversations: [{ _id: 'torn', title: {} }] } }),
  );
  await page.setViewportSize({ width: 1400, height: 1100 });
  await enter(page, service.origin, await signUp(service.origin));
  await page.getByRole('button', { name: 'AI Ideas' }).click();
  await page.getByRole('button', { name: 'History' }).click();

  const message = await getBox(page.getByRole('heading', { name: 'Something went wrong' }));
  const popup = await getBox(page.locator('.ToolbarPopup.ai-assistant'));
  expect(message.x - popup.x).toBeGreaterThan(10);
  expect(message.y - popup.y).toBeGreaterThan(10);
});
