import { expect, type Page } from '@playwright/test';
import { ONBOARDING_EDUCATION_CODES as CODES } from '#common/users/userEducationConstants.ts';
import { buildRegistration, getMailedLink } from '#server/testing/apiClient.ts';
import { enter, submitRegistration, waitForBoard } from './accounts.ts';
import { drag, reachTool } from './dragging.ts';
import { clickAway, writeNote } from './noteJourney.ts';
import { getBox } from './pageSteps.ts';
import { test } from './scene.ts';

test.use({ serviceWorkers: 'block' });

const getTip = (page: Page) => page.locator('.WorkspaceOnboardingFloatingPanel');
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** A tip whose target is missing stands outside the window. */
async function expectTip(page: Page, text: string) {
  await expect(getTip(page)).toContainText(text);
  await expect(getTip(page)).toBeInViewport();
}

test('a new user is led to a first board with a note, across a reload, and only once', async ({ page, scene }) => {
  const account = await scene.signUp({ initialEducation: 0 });
  await enter(page, scene.origin, account);
  await press(page, 'Personal projects');
  await page.getByText('Travel and events').click();
  await press(page, 'Get started');

  await expectTip(page, 'make your first board');
  await expect(page.locator('.FileTool')).toHaveCSS('pointer-events', 'none');
  await page.getByRole('button', { name: 'Note', exact: true }).press('Enter');
  await drag(page, await reachTool(page, 'board'), { x: 500, y: 300 });
  await expectTip(page, 'E.g. "Summer trip" or "Party plan"');
  await expect(page.locator('.Board [contenteditable]')).toBeFocused();
  await page.keyboard.type('Lisbon\n');
  await expect(page.locator('.CanvasElement')).toHaveCount(1);
  await expectTip(page, 'Double click its picture to open it.');
  await press(page, 'Back');
  await expect(page.getByRole('button', { name: 'Note', exact: true })).toBeVisible();

  await page.reload();
  await expectTip(page, 'Double click its picture to open it.');
  await page.locator('.Board .BoardIconView').dblclick();
  await expectTip(page, 'Want a head start?');

  await page.setViewportSize({ width: 1200, height: 300 });
  await expect(page.getByRole('button', { name: 'Start empty' })).toBeInViewport({ ratio: 1 });
  await expect(async () => {
    const [bar, tip] = [await getBox(page.locator('.OnboardingTourBar')), await getBox(getTip(page))];
    expect(bar.x + bar.width).toBeLessThan(tip.x);
  }).toPass({ timeout: 5000 });
  await page.setViewportSize({ width: 1440, height: 900 });
  await press(page, 'Start empty');
  await expectTip(page, 'Add your first idea');
  await writeNote(page, 'Trams', { x: 500, y: 300 });
  await expectTip(page, "You're all set");
  await press(page, 'OK, got it');

  await drag(page, await reachTool(page, 'line'), { x: 500, y: 450 });
  await expectTip(page, 'Lines show');
  await clickAway(page);
  await expect(getTip(page)).toHaveCount(0);
  await expect
    .poll(() => scene.stores.users.get(account.userId))
    .toMatchObject({
      onboarding: null,
      userSegment: 'travel',
      education: CODES.DESKTOP_ONBOARDING | CODES.EXPLAIN_LINE | CODES.ANNOUNCE_TABLE,
    });

  const scripts: string[] = [];
  page.on('request', (request) => scripts.push(request.url()));
  await page.reload();
  await waitForBoard(page);
  await drag(page, await reachTool(page, 'line'), { x: 800, y: 450 });
  await expect(page.locator('#canvas-viewport .Line')).toHaveCount(2);
  expect(scripts.filter((url) => /onboarding|segment/i.test(url))).toEqual([]);
});

test('an invited user gets past questions that fail to load, and is shown the shared board', async ({
  page,
  scene,
}) => {
  const { owner, boardId, origin } = scene;
  const registration = buildRegistration();
  scene.stores.users.update(owner.userId, { isEmailVerified: true });
  const body = { addNewUserEmails: [registration.email] };
  await scene.request(`elements/${boardId}/share`, { token: owner.token, body });
  await page.route('**/cms/segments', (route) => route.fulfill({ status: 404, json: {} }));

  // Where the system is dark, the suggestion to follow it must not cover the tour.
  await page.emulateMedia({ colorScheme: 'dark' });
  await page.goto((await getMailedLink(origin, registration.email)).href);
  await submitRegistration(page, registration);
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible({ timeout: 15_000 });
  await press(page, 'Skip');

  await expectTip(page, 'shared with you.');
  await page.locator('.inbox-section .BoardIconView').dblclick();
  await expectTip(page, 'the top bar has updated');
  await press(page, 'OK, got it');
  await expectTip(page, 'ready to add some content');
  await press(page, 'Skip tour');
  await expect(page.locator('.WorkspaceOnboarding')).toHaveCount(0);
});
