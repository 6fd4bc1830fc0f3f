// Takes the picture of a board that the README shows.
import { writeFile } from 'node:fs/promises';
import { chromium } from '@playwright/test';
import sharp from 'sharp';
import { locateBrowser } from '#chromium/locate.ts';
import { readSettings } from '#server/settings.ts';
import { startTestService } from '#server/testing/testService.ts';
import { buildPageIfChanged } from './lib/buildPage.ts';
import { addShowcaseBoard } from './lib/showcaseBoard.ts';

const { pageDir } = readSettings(process.env);
buildPageIfChanged(pageDir);
const service = await startTestService({ pageDir });
const browser = await chromium.launch({ executablePath: locateBrowser(process.env) });
// A wait that times out still reaches `finally`, so neither the browser nor the service is left
// running.
try {
  const owner = await service.signUp();
  const boardId = addShowcaseBoard(service, owner.homeId);
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  // An init script runs before the page's own scripts, so the token is in place at the first load.
  // The function is run in the browser and cannot see `owner`, which is why the token is passed as
  // an argument.
  await page.addInitScript((token) => localStorage.setItem('token', token), owner.token);
  await page.goto(`${service.origin}/${boardId}`);
  // The views of to-dos, tables and lines come after those of the notes.
  for (const text of ['Measure the gate', 'Drainage', '#B5563C']) await page.getByText(text).last().waitFor();
  await page.locator('.line-path').first().waitFor();
  // The screenshot is taken and converted before `writeFile` is called, so a failure up to there
  // leaves the earlier picture as it was. The palette makes a smaller file with fewer colours.
  await writeFile(
    'docs/board.png',
    await sharp(await page.screenshot())
      .png({ palette: true })
      .toBuffer(),
  );
} finally {
  await browser.close();
  await service.close();
}
