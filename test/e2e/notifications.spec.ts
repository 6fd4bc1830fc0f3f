import { expect } from '@playwright/test';
import { connectSocket } from '#server/testing/testSocket.ts';
import { getNote, storeToken, test } from './scene.ts';

test('a comment rings the bell, and the panel leads to its board', async ({ page, scene }) => {
  const { seed, owner, boardId, origin, stores } = scene;
  const bo = await scene.signUp({ givenName: 'Bo', familyName: 'Reed' });
  seed.grant(boardId, bo.userId, 15);
  const threadId = seed.add('COMMENT_THREAD', boardId);
  const bell = page.getByRole('button', { name: 'Notifications' });
  const group = page.locator('.NotificationGroup');

  await storeToken(page, owner.token);
  await page.goto(`/${owner.homeId}`);
  await bell.click();
  await expect(page.getByText('If you share a board')).toBeVisible();
  await bell.click();

  const { send, socket } = await connectSocket(origin, bo, [boardId]);
  const text = { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'text', text: 'Oak or pine?' }] }] };
  await send({ type: 'COMMENTS_ADD', _id: `cm_${stores.ids.nextElementId()}`, threadId, text });
  socket.close();
  await expect(page).toHaveTitle(/^\(1\) /);

  await bell.click();
  await expect(group).toContainText('Bo added 1 comment“Oak or pine?”');
  await page.getByRole('button', { name: 'Mark all as seen' }).click();
  await expect.poll(() => stores.notifications.getUnviewed(owner.userId)).toEqual([]);
  await group.getByText('Courtyard garden').click();
  await expect(getNote(page, 'One tree')).toBeVisible();
});
