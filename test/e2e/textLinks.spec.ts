import { expect, type Locator } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { clickAway, getEditor } from './noteJourney.ts';
import { getBox, typeKeys, waitForRest } from './pageSteps.ts';
import { addNote, getNote, test, visitBoard } from './scene.ts';

test('links to a board open in this window', async ({ page, scene }) => {
  const { seed, owner, boardId, origin } = scene;
  const other = seed.add('BOARD', owner.homeId, { content: { title: 'Orchard' } });
  const content = { textContent: `Next: ${origin}/${other}, here: ${origin}/${boardId} or example.com` };
  seed.add('CARD', boardId, { location: onCanvas(boardId, 50, 4), content });
  seed.add('LINK', boardId, { location: onCanvas(boardId, 50, 30), content: { url: `${origin}/${other}` } });
  const tableContent = { data: [[{ value: `${origin}/${other}` }]] };
  seed.add('TABLE', boardId, { location: onCanvas(boardId, 50, 40), content: { tableContent } });
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 4, 40), content });
  await visitBoard(page, scene);

  const linkInNote = getNote(page, 'Next').getByRole('link').first();
  for (const link of [linkInNote, page.locator('.LinkURL'), page.getByRole('cell').getByRole('link')]) {
    await link.click();
    await expect(page).toHaveURL(new RegExp(`/${other}`));
    await page.goBack();
  }
  expect(page.context().pages()).toHaveLength(1);

  await getNote(page, 'Next').getByRole('link', { name: boardId }).click();
  await page.goForward();
  await expect(page, 'a link to the board in view adds no step').toHaveURL(new RegExp(`/${other}`));
  await page.goBack();

  await page.locator('.Document .icon-container').dblclick();
  await page.getByRole('dialog').getByRole('link').first().click();
  await expect(page).toHaveURL(new RegExp(`/${other}`));
  await page.goBack();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL(new RegExp(`/${boardId}`));
  await expect(getNote(page, 'Next')).toBeVisible();
});

test('a link that is opened while its text is written leaves the caret at the click', async ({ page, scene }) => {
  addNote(scene, 'Oaks: example.com', 50, 4);
  await visitBoard(page, scene);
  await getNote(page, 'Oaks').click();
  await page.keyboard.press('Enter');
  await expect(getEditor(page)).toBeFocused();

  const link = getEditor(page).getByRole('link');
  const opened = page.context().waitForEvent('page');
  await link.click({ modifiers: ['ControlOrMeta'], position: { x: 1, y: 5 } });
  await (await opened).close();
  await page.keyboard.type('my.');
  await expect(getEditor(page)).toHaveText('Oaks: my.example.com');
});

test('a long list of people follows the keys to its ends, and its text on a board that scrolls', async ({
  page,
  scene,
}) => {
  addNote(scene, 'Far below', 4, 200);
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
  await waitForRest(page);

  const getY = async (locator: Locator) => Math.round((await getBox(locator)).y);
  const [listY, textY] = await Promise.all([page.getByRole('listbox'), getEditor(page)].map(getY));
  await page.mouse.move(900, 500);
  await page.mouse.wheel(0, 30);
  await expect.poll(() => getY(getEditor(page))).toBe(textY - 30);
  await expect.poll(() => getY(page.getByRole('listbox'))).toBe(listY - 30);

  await typeKeys(page, `${'{ArrowDown}'.repeat(20)}{ArrowUp}`);
  await expect(people.nth(-2)).toBeInViewport({ ratio: 1 });
  await typeKeys(page, '\n!');
  await clickAway(page);
  await expect(getNote(page, 'One tree')).toHaveText('One tree for @Jan!');
});
