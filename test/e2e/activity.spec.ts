import { expect, type Page } from '@playwright/test';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { followBreadcrumb, getTile, openBoard } from './boardJourney.ts';
import { openInbox } from './inboxJourney.ts';
import { addNote, getNote, storeToken, test } from './scene.ts';

const getBadge = (page: Page, title: string) => getTile(page, title).locator('.BoardActivityIndicator');

test('marks lead to what is new, and go when it has been seen', async ({ page, scene }) => {
  const { seed, owner, boardId } = scene;
  const bo = await scene.signUp({ givenName: 'Bo', familyName: 'Reed' });
  const sharedId = seed.add('BOARD', bo.homeId, { content: { title: 'Allotment' } });
  seed.grant(sharedId, owner.userId, 15);
  seed.add('ALIAS', owner.homeId, { location: onCanvas(owner.homeId, 30, 10), content: { linkTo: sharedId } });
  seed.change(boardId, { location: onCanvas(owner.homeId, 10, 10) });
  const newIds = [
    addNote(scene, 'A bench', 4, 14),
    addNote(scene, 'Far off', 4, 400),
    seed.add('CARD', boardId, { location: inList(boardId) }),
  ];

  const fromBo = { userId: owner.userId, actorIds: [bo.userId], timestamp: Date.now() };
  const elementChanges = Object.fromEntries(newIds.map((id) => [id, { message: 'CREATED' } as const]));
  const notifications: Notification[] = [
    { ...fromBo, _id: 'update', type: 'BOARD_UPDATE', elementId: boardId, details: { elementChanges } },
    { ...fromBo, _id: 'share', type: 'SHARE', elementId: sharedId },
  ];
  await page.context().route('**/notifications?*', (route) => route.fulfill({ json: { notifications } }));
  await storeToken(page, owner.token);

  // A second tab stays at home, and follows what the first one sees.
  const home = await page.context().newPage();
  await storeToken(home, owner.token);
  for (const tab of [home, page]) await tab.goto(`/${owner.homeId}`);
  await expect(getBadge(page, 'Courtyard garden')).toHaveText('3');
  await expect(getBadge(page, 'Allotment')).toHaveText('New');

  await openBoard(page, 'Courtyard garden');
  await expect(page.locator('.InboxClosed .TextActivityIndicator')).toHaveText('1');
  await expect(getBadge(home, 'Courtyard garden')).toHaveText('2');
  await getNote(page, 'A bench').click();
  await expect(page.getByText('Added by Bo Reed')).toBeVisible();
  await openInbox(page);
  await expect(getBadge(home, 'Courtyard garden'), 'the far note has not been on the screen').toHaveText('1');

  await followBreadcrumb(page, 'Home');
  await getTile(page, 'Allotment').locator('.BoardIconView').dblclick();
  await expect(getBadge(home, 'Allotment')).toHaveCount(0);

  await followBreadcrumb(page, 'Home');
  await openBoard(page, 'Courtyard garden');
  await expect(getNote(page, 'A bench')).toBeVisible();
  await expect(page.locator('.ActivityDot')).toHaveCount(0);
});
