import { expect } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { clickAway, getEditor } from './noteJourney.ts';
import { typeKeys } from './pageSteps.ts';
import { getNote, test, visitBoard } from './scene.ts';

test('links to a board open in this window', async ({ page, scene }) => {
  const { seed, owner, boardId, origin } = scene;
  const other = seed.add('BOARD', owner.homeId, { content: { title: 'Orchard' } });
  const content = { textContent: `Next: ${origin}/${other} or example.com` };
  seed.add('CARD', boardId, { location: onCanvas(boardId, 50, 4), content });
  seed.add('LINK', boardId, { location: onCanvas(boardId, 50, 30), content: { url: `${origin}/${other}` } });
  await visitBoard(page, scene);

  for (const link of [getNote(page, 'Next').getByRole('link').first(), page.locator('.LinkURL')]) {
    await link.click();
    await expect(page).toHaveURL(new RegExp(`/${other}`));
    await page.goBack();
  }
  expect(page.context().pages()).toHaveLength(1);
});

test('the keys reach everybody in a long list of people', async ({ page, scene }) => {
  for (const givenName of 'Abe Bea Cal Dee Eli Fay Gus Hal Ivy Jan'.split(' ')) {
    scene.seed.grant(scene.boardId, (await scene.signUp({ givenName })).userId, PERMISSION_VALUES.READ_ONLY);
  }
  await visitBoard(page, scene);
  await getNote(page, 'One tree').click();
  await page.keyboard.press('Enter');
  await expect(getEditor(page)).toBeFocused();
  await typeKeys(page, ' for @');
  const people = page.getByRole('option');
  await expect(people.last()).not.toBeInViewport();
  await typeKeys(page, '{ArrowUp}{ArrowUp}');
  await expect(people.nth(-2)).toBeInViewport({ ratio: 1 });
  await typeKeys(page, '\n!');
  await clickAway(page);
  await expect(getNote(page, 'One tree')).toHaveText('One tree for @Jan!');
});
