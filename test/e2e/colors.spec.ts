import type { Page } from '@playwright/test';
import { enter, enterNewAccount } from './accounts.ts';
import { createBoard, getTileIcon } from './boardJourney.ts';
import { drag, reachMoreTool, reachTool } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { getButton } from './pageSteps.ts';

const DARK_CODE = 'rgb(163, 36, 63)';
const PALE_CODE = 'rgb(255, 176, 187)';

const getChooserField = (page: Page) => page.getByRole('dialog', { name: 'Custom color' }).getByRole('textbox');

test('a note takes colours for its text and its paper, and a second window sees only what was chosen', async ({
  page,
  browser,
  service,
}) => {
  const account = await enterNewAccount(page, service.origin);
  const other = await browser.newPage();
  await enter(other, service.origin, account);
  const note = page.locator('#canvas-viewport .Card');
  const otherNote = other.locator('#canvas-viewport .Card');

  await drag(page, await reachTool(page, 'card'), { x: 700, y: 300 });
  await expect(page.locator('[contenteditable="true"]')).toBeFocused();
  await getButton(page, 'Text style').click();
  await getButton(page, 'Pink highlight').click();
  await page.keyboard.type('Oak');
  await expect(note.locator('mark[data-color="pink"]')).toHaveText('Oak');
  await page.keyboard.type(' `1.8 m`');
  await expect(note.locator('code')).toHaveCSS('color', DARK_CODE);
  await getButton(page, 'Back').click();

  await getButton(page, 'Card color').click();
  await getButton(page, 'Sand').click();
  await expect(otherNote).toHaveCSS('background-color', 'rgb(246, 238, 214)');

  await getButton(page, 'Custom color...').click();
  await getChooserField(page).fill('#102030');
  await expect(note).toHaveCSS('background-color', 'rgb(16, 32, 48)');
  await expect(note.locator('code')).toHaveCSS('color', PALE_CODE);
  await expect(otherNote).toHaveCSS('background-color', 'rgb(246, 238, 214)');
  await page.mouse.click(1000, 700);
  await expect(otherNote).toHaveCSS('background-color', 'rgb(16, 32, 48)');

  await page.keyboard.press('ControlOrMeta+z');
  await expect(note).toHaveCSS('background-color', 'rgb(246, 238, 214)');
  await other.close();
});

test('a board takes a colour and an icon, and a swatch a value and a notation', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  await createBoard(page, 'Garden', { x: 900, y: 200 });
  await getButton(page, 'Color').click();
  await getButton(page, 'Purple').click();
  await expect(getTileIcon(page, 'Garden')).toHaveCSS('background-color', 'rgb(122, 75, 203)');
  await getButton(page, 'Icon').click();
  await expect(page.getByPlaceholder('Search icons...')).toBeFocused();
  await page.getByText('Letters & numbers').click();
  await getButton(page, '7').click();
  await expect(getTileIcon(page, 'Garden')).toHaveText('7');
  await getButton(page, 'Back').click();

  const swatch = page.locator('#canvas-viewport .ColorSwatch');
  await drag(page, await reachMoreTool(page, 'color-swatch'), { x: 600, y: 400 });
  await page.keyboard.type('Sky');
  await expect(swatch).toHaveText(/^#.{6}Sky$/);
  await page.keyboard.press('ControlOrMeta+z');
  await swatch.getByText(/^#/).click();
  await page.keyboard.type('ff0000\n');
  await expect(swatch).toHaveText('#FF0000Red');

  await page.getByRole('button', { name: 'Display' }).click();
  await getButton(page, 'RGB').click();
  await swatch.locator('.ColorSwatchRenderer').dblclick();
  await getChooserField(page).fill('black');
  await getButton(page, 'Done').click();
  await expect(swatch).toHaveText('RGB(0, 0, 0)Black');

  await page.keyboard.press('Enter');
  await page.keyboard.type('hsl(0, 100%, 50%)\n');
  await expect(swatch).toHaveText('HSL(0, 100%, 50%)Red');
});
