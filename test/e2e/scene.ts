import { type Browser, expect, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { readSettings } from '#server/settings.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { baseTest, closeWindows, type SharedService, shareService } from './fixtures.ts';

/** A service in this process, so that a test can put into it whatever it needs. */
const startSceneService = () => {
  const { pageDir, browser } = readSettings(process.env);
  return startTestService({ pageDir, browser: { ...browser, hasSandbox: process.getuid?.() !== 0 } });
};

/** An owner, a board and one note. */
async function createScene(service: TestService) {
  const owner = await service.signUp();
  const boardId = service.seed.add('BOARD', owner.homeId, { content: { title: 'Courtyard garden' } });
  const text = { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'text', text: 'One tree' }] }] };
  service.seed.add('CARD', boardId, {
    location: { parentId: boardId, section: 'CANVAS', position: { x: 4, y: 4, score: 0 } },
    content: { textContent: text },
  });
  return { ...service, owner, boardId };
}

export const test = baseTest.extend<{ scene: Scene }, { sharedService: SharedService<TestService> }>({
  sharedService: [shareService(startSceneService, (service) => service.close()), { scope: 'worker' }],
  scene: async ({ browser, hasOwnService, sharedService }, use) => {
    const service = await (hasOwnService ? startSceneService() : sharedService.get());
    await use(await createScene(service));
    await closeWindows(browser);
    if (hasOwnService) await service.close();
  },
  baseURL: ({ scene }, use) => use(scene.origin),
});

export const storeToken = (page: Page, token: string) =>
  page.addInitScript((value) => localStorage.setItem('token', value), token);

export type Scene = Awaited<ReturnType<typeof createScene>>;

/** Adds a note to the scene's board, at a position in grid units. Answers the id. */
export const addNote = ({ seed, boardId }: Scene, text: string, x: number, y: number) =>
  seed.add('CARD', boardId, {
    location: { parentId: boardId, section: 'CANVAS', position: { x, y, score: 1 } },
    content: { textContent: convertSimpleStringToTiptapContent(text) },
  });

export const getNote = (page: Page, text: string | RegExp) => page.locator('.CanvasElement .Card', { hasText: text });

export const getSelectedNotes = (page: Page) => page.locator('.CanvasElement .Card.selected');

/** Opens the scene's board, as its owner unless another token is given. */
export async function visitBoard(page: Page, { owner, boardId, origin }: Scene, token = owner.token) {
  await storeToken(page, token);
  await page.goto(`${origin}/${boardId}`);
  await expect(getNote(page, 'One tree')).toBeVisible();
  return page;
}

/** Another person with a browser of their own, on the scene's board. */
export async function join(
  browser: Browser,
  scene: Scene,
  givenName: string,
  permissions: number = PERMISSION_VALUES.FULL_ACCESS,
) {
  const { userId, token } = await scene.signUp({ givenName, familyName: 'Oduya' });
  scene.seed.grant(scene.boardId, userId, permissions);
  return visitBoard(await (await browser.newContext()).newPage(), scene, token);
}
