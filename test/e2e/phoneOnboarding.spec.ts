import { devices, expect } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { INVITED_USER_ONBOARDING } from '#common/users/userEducationConstants.ts';
import { waitForPaint } from './dragging.ts';
import { getNote, storeToken, test } from './scene.ts';

const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
test.use(phone);

const BLOCK = { key: 'a', type: 'unstyled', text: 'Roses', depth: 0, inlineStyleRanges: [], entityRanges: [] };

test('an invited user is led to the shared board, and colours a word in the block editor', async ({ page, scene }) => {
  const { seed, stores, owner, boardId } = scene;
  const { userId, token, email } = await scene.signUp({ initialEducation: 0 });
  stores.users.update(userId, { onboarding: INVITED_USER_ONBOARDING, flags: { tiptapConversion: false } });
  for (const id of [owner.userId, userId]) stores.users.update(id, { isEmailVerified: true });
  await scene.request(`elements/${boardId}/share`, { token: owner.token, body: { addNewUserEmails: [email] } });
  const content = { textContent: { blocks: [BLOCK], entityMap: {} } };
  const noteId = seed.add('CARD', boardId, { location: onCanvas(boardId, 4, 14), content });

  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap();
  const tip = page.locator('.WorkspaceOnboardingFloatingPanel');
  const editor = page.locator('.Editor [contenteditable="true"]');
  await storeToken(page, token);
  await page.goto('/');

  await tap('Personal projects');
  await page.locator('.SegmentPickerSheet').getByText('Travel and events').tap();
  await tap('Get started');
  await expect(tip).toContainText('shared with you.');
  await expect(tip).toBeInViewport();
  await page.locator('.MobileInbox .BoardIconView').dblclick();
  await expect(tip).toContainText('ready to add some content');
  expect(stores.users.get(userId)?.userSegment).toBe('travel');
  await tap('More');
  await waitForPaint(page);
  await expect(page.getByRole('button', { name: 'Present', exact: true })).toBeVisible();

  await getNote(page, 'Roses').tap();
  await page.keyboard.press('Enter');
  await expect(editor).toBeFocused();
  await expect(tip).toHaveCount(0);

  await tap('Text style');
  await tap('Red text');
  await expect(editor).not.toBeFocused();
  await page.locator('.SheetBackdrop').tap({ position: { x: 20, y: 20 } });
  await expect(editor).toBeFocused();
  await page.keyboard.type(' bloom');
  await tap('Done');
  await expect
    .poll(() => stores.elements.get(noteId)?.content?.textContent)
    .toMatchObject({ blocks: [{ text: 'Roses bloom', inlineStyleRanges: [{ offset: 5, length: 6 }] }] });
});
