import { expect, type Page } from '@playwright/test';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { RECONNECTION } from './offlineFixtures.ts';
import { getNote, getSelectedNotes, join, test } from './scene.ts';

/** Each emoji with its count. */
const readPills = (page: Page) =>
  page
    .locator('.ElementReactionPill')
    .evaluateAll((pills) => pills.map((pill) => `${pill.querySelector('img')?.alt ?? ''}${pill.textContent}`));

test('a reaction reaches a reviewer, who joins it and adds another', async ({ browser, scene }) => {
  const mira = await join(browser, scene, 'Mira');
  const ravi = await join(browser, scene, 'Ravi', PERMISSION_VALUES.READ_AND_FEEDBACK);
  const pills = mira.locator('.ElementReactionPill');

  await getNote(mira, 'One tree').click();
  await mira.getByRole('button', { name: 'Reaction', exact: true }).click();
  await mira.getByRole('button', { name: 'thumbs up' }).click();
  await mira.keyboard.press('Escape');

  await ravi.locator('.ElementReactionPill').click();
  await ravi.getByRole('button', { name: 'Add reaction' }).click();
  await expect(ravi.getByPlaceholder('Search emojis...')).toBeFocused();
  await ravi.keyboard.type('Ro');
  const section = ravi.getByRole('button', { name: 'Travel & Places' });
  await section.click();
  await expect(section).toHaveAttribute('aria-pressed', 'true');
  await ravi.keyboard.type('cket');
  await ravi.getByRole('button', { name: 'rocket' }).click();
  await expect(ravi.locator('.ReactionPopup')).toBeHidden();
  await expect.poll(() => readPills(mira)).toEqual(['👍2', '🚀1']);

  await pills.first().hover();
  await expect(mira.getByRole('tooltip')).toHaveText('You and Ravi Oduya reacted');
  await pills.first().click();
  await expect.poll(() => readPills(ravi)).toEqual(['👍1', '🚀1']);
  await mira.reload();
  await expect.poll(() => readPills(mira)).toEqual(['👍1', '🚀1']);
});

test('a reviewer picks a note by its text and is the first to react; a reader cannot pick it', async ({
  browser,
  scene,
}) => {
  const ravi = await join(browser, scene, 'Ravi', PERMISSION_VALUES.READ_AND_FEEDBACK);
  const rita = await join(browser, scene, 'Rita', PERMISSION_VALUES.READ_ONLY);

  await ravi.getByText('One tree').click();
  await ravi.getByRole('button', { name: 'Reaction', exact: true }).click();
  await ravi.getByRole('button', { name: 'thumbs up' }).click();
  await expect.poll(() => readPills(rita)).toEqual(['👍1']);

  await rita.getByText('One tree').click();
  await expect(getSelectedNotes(rita)).toHaveCount(0);
});

test('the picker says that it has no connection, and fills when there is one', async ({ browser, scene }) => {
  const line = await startFaultyProxy(Number(new URL(scene.origin).port));
  const mira = await join(browser, { ...scene, origin: line.origin }, 'Mira');
  await mira.route('**/emoji-assets/data.json', (route) => route.abort(), { times: 1 });
  await getNote(mira, 'One tree').click();
  await mira.getByRole('button', { name: 'Reaction', exact: true }).click();
  await expect(mira.locator('.ReactionPopup')).toContainText('No connection.');

  line.cut();
  line.mend();
  await expect(mira.getByRole('button', { name: 'thumbs up' })).toBeVisible(RECONNECTION);
  await line.dispose();
});
