import { expect } from '@playwright/test';
import { range } from 'es-toolkit';
import { locateBrowser } from '#chromium/locate.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { DesktopNotification } from '#common/notifications/desktopNotification.ts';
import { startPushBrowser } from '#server/testing/pushBrowser.ts';
import { makeNewId } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { waitForServiceWorker } from './localCache.ts';
import { followRoute, hasWholeFocusRing } from './pageSteps.ts';
import { addNote, getNote, storeToken, test, visitBoard } from './scene.ts';

// Only a whole browser gets push messages.
test.use({ hasOwnService: true, launchOptions: { executablePath: locateBrowser(process.env) } });

type WorkerScope = { registration: ServiceWorkerRegistration; firstShown: Promise<void> };

test('a comment rings the bell, and the panel leads to it on its board', async ({ page, scene }) => {
  const { seed, owner, boardId, origin, stores } = scene;
  const bo = await scene.signUp({ givenName: 'Bo', familyName: 'Reed' });
  seed.grant(boardId, bo.userId, 15);
  const threadId = seed.add('COMMENT_THREAD', boardId, { location: onCanvas(boardId, 20, 300) });
  const bell = page.getByRole('button', { name: 'Notifications' });
  const group = page.locator('.NotificationGroup');

  await storeToken(page, owner.token);
  await page.goto(`/${owner.homeId}`);
  await bell.click();
  await expect(page.getByText('If you share a board')).toBeVisible();
  await bell.click();

  const { send, socket } = await connectSocket(origin, bo, [boardId]);
  const text = { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'text', text: 'Oak or pine?' }] }] };
  await send({ type: 'COMMENTS_ADD', _id: `cm_${makeNewId()}`, threadId, text });
  socket.close();
  await expect(page).toHaveTitle(/^\(1\) /);
  await expect(page.locator('link[rel=icon]')).toHaveAttribute('href', /WithDot/);

  await page.mouse.dblclick(700, 500);
  await expect(page.locator('.Card [contenteditable=true]')).toBeFocused();
  await page.keyboard.type('Soil');
  await bell.click();
  await expect(group).toContainText('Bo added 1 comment"Oak or pine?"');
  expect(await hasWholeFocusRing(group.locator('.group-entry'))).toBe(true);
  await group.hover();
  await group.getByRole('button', { name: 'More' }).click();
  await page.getByRole('button', { name: 'Stop notifying me' }).click();
  await expect.poll(() => stores.notifications.getPreferences(owner.userId)).toHaveLength(1);
  await page.getByRole('button', { name: 'Mark all as seen' }).click();
  await expect.poll(() => stores.notifications.getUnviewed(owner.userId)).toEqual([]);
  await group.getByText('Oak or pine?').click();
  await expect(page.locator('.CommentThread.selected')).toBeInViewport();
  await page.keyboard.type('pine, please\n');
  await expect(page.locator('.Comment').last()).toContainText('pine, please');
});

test('a name in a document is news until the document is opened, though its tile is in view', async ({
  page,
  scene,
}) => {
  const { seed, owner, boardId, origin, stores } = scene;
  const bo = await scene.signUp({ givenName: 'Bo', familyName: 'Reed' });
  seed.grant(boardId, bo.userId, 15);
  const id = seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 60, 4), content: { title: 'Buns' } });
  await visitBoard(page, scene);

  const marks = [{ type: 'textMention', attrs: { userId: owner.userId, mentionKey: 'm' } }];
  const content = [{ type: 'paragraph', content: [{ type: 'text', text: '@Ann', marks }] }];
  const { send, socket } = await connectSocket(origin, bo, [boardId]);
  await send({ type: 'ELEMENT_UPDATE', updates: [{ id, changes: { textContent: { type: 'doc', content } } }] });
  socket.close();
  await expect(page).toHaveTitle(/^\(1\) /);
  const countNews = () => stores.notifications.getUnviewed(owner.userId).length;
  // A mark counts as seen after a second.
  await page.waitForTimeout(3000);
  expect(countNews()).toBe(1);
  await page.locator('.Document .icon-container').dblclick();
  await expect.poll(countNews).toBe(0);
});

test('news of a note in a long, folded column leads to the note, and unfolds the column for this reader alone', async ({
  page,
  scene,
}) => {
  const { seed, owner, boardId, stores } = scene;
  const columnId = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 20, 200), content: { collapsed: true } });
  const textContent = convertSimpleStringToTiptapContent('Ferns');
  for (const score of range(40)) seed.add('CARD', columnId, { location: inList(columnId, score) });
  const noteId = seed.add('CARD', columnId, { location: inList(columnId, 40), content: { textContent } });

  await storeToken(page, owner.token);
  await page.goto(`/${boardId}?filter_ids=${noteId}`);
  await expect(page.locator('.Card.selected', { hasText: 'Ferns' })).toBeInViewport();
  expect(stores.elements.get(columnId)?.content).toEqual({ collapsed: true });
});

test('news of a note that lies on another board by now lead there, and not after it when it moves on', async ({
  page,
  scene,
}) => {
  const { seed, owner, boardId, origin } = scene;
  const pondId = seed.add('BOARD', owner.homeId, { content: { title: 'Pond' } });
  const noteId = addNote({ ...scene, boardId: pondId }, 'Ferns', 4, 4);
  // What lies among the quick notes by now leads nowhere.
  const quickNotesId = owner.user.quickNotesRootId ?? '';
  const quickNoteId = seed.add('CARD', quickNotesId, { location: inList(quickNotesId) });
  const news = `/${boardId}?filter_ids=${quickNoteId},${noteId}`;

  await storeToken(page, owner.token);
  await page.goto(news);
  await expect(page.locator('.Card.selected', { hasText: 'Ferns' })).toBeInViewport();
  await expect(page).toHaveTitle(/^Pond/);
  await followRoute(page, news);
  await expect(page).toHaveURL(new RegExp(pondId));
  await expect(page.locator('.Card.selected', { hasText: 'Ferns' })).toBeInViewport();

  const { send, socket } = await connectSocket(origin, owner);
  await send({ type: ELEMENT_MOVE_MULTI, moves: [{ id: noteId, location: onCanvas(boardId) }], sync: true });
  socket.close();
  await expect(page.locator('.Card')).toHaveCount(0);
  await page.waitForTimeout(500);
  await expect(page).toHaveTitle(/^Pond/);
});

test('news in the background suggests desktop notifications, which lead to the board', async ({ page, scene }) => {
  const { seed, owner, boardId, origin, stores } = scene;
  const bo = await scene.signUp({ givenName: 'Bo', familyName: 'Reed' });
  seed.grant(boardId, bo.userId, 15);
  const threadId = seed.add('COMMENT_THREAD', boardId);
  // A test's page always has the focus, and there is no desktop to show anything on.
  await page.addInitScript(() => {
    document.hasFocus = () => false;
    class ShownInPage {
      static permission = 'default';
      static async requestPermission() {
        ShownInPage.permission = 'granted';
      }
      onclick?: () => void;
      close = () => {};
      constructor(title: string, { body }: NotificationOptions) {
        const textContent = `${title}: ${body}`;
        document.body.append(
          Object.assign(document.createElement('aside'), { textContent, onclick: () => this.onclick?.() }),
        );
      }
    }
    Object.assign(window, { Notification: ShownInPage });
  });
  await storeToken(page, owner.token);
  await page.goto(`/${owner.homeId}`);
  await expect.poll(() => stores.history.getViews(owner.userId)).toHaveLength(1);

  const { send, socket } = await connectSocket(origin, bo, [boardId]);
  const comment = (words: string) =>
    send({
      type: 'COMMENTS_ADD',
      _id: `cm_${makeNewId()}`,
      threadId,
      text: convertSimpleStringToTiptapContent(words),
    });
  await comment('Oak?');
  await page.getByRole('button', { name: 'Turn on' }).click();
  await expect(page.locator('.PushSuggestion')).toBeHidden();
  await comment('Or pine?');
  socket.close();

  await page.getByText('Courtyard garden: Bo added 2 comments Or pine?').dispatchEvent('click');
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test.describe('with a service worker', () => {
  test.use({ serviceWorkers: 'allow', permissions: ['notifications'] });

  test('a start subscribes to push messages, and a click on one leads the open page to its board', async ({
    page,
    context,
    scene,
  }) => {
    const { owner, boardId, origin, stores } = scene;
    // No browser of a test reaches a push service.
    const { subscription, close } = await startPushBrowser();
    await page.addInitScript((fields) => {
      Object.assign(PushManager.prototype, { subscribe: async () => fields });
    }, subscription);
    await storeToken(page, owner.token);
    await page.goto(`/${owner.homeId}`);
    await waitForServiceWorker(page);
    await expect
      .poll(() => stores.db.all('SELECT address, user_id AS userId FROM push_subscriptions'))
      .toEqual([{ address: subscription.endpoint, userId: owner.userId }]);
    close();

    const worker = context.serviceWorkers()[0] ?? (await context.waitForEvent('serviceworker'));
    const devTools = await context.newCDPSession(page);
    const registered = new Promise<string>((resolve) =>
      devTools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
        if (registrations[0]) resolve(registrations[0].registrationId);
      }),
    );
    await devTools.send('ServiceWorker.enable');
    const registrationId = await registered;
    const deliver = (message: DesktopNotification) =>
      devTools.send('ServiceWorker.deliverPushMessage', { origin, registrationId, data: JSON.stringify(message) });
    const getShown = () =>
      page.evaluate(async () => {
        const { ready } = navigator.serviceWorker;
        return (await (await ready).getNotifications()).map(({ body }) => body);
      });

    // The browser forgets a notice when it is asked for the list of them while it puts that one up.
    await worker.evaluate(() => {
      const { registration } = self as unknown as WorkerScope;
      const show = registration.showNotification.bind(registration);
      const firstShown = new Promise<void>((resolve) => {
        registration.showNotification = (...args) => show(...args).then(resolve);
      });
      Object.assign(self, { firstShown });
    });

    const message = { title: 'Courtyard garden', tag: '', url: `/${boardId}` };
    await deliver({ ...message, body: 'Told by the page that has the focus' });
    await deliver({ ...message, body: 'Bo mentioned you', isAwaited: true });
    await worker.evaluate(() => (self as unknown as WorkerScope).firstShown);
    expect(await getShown()).toEqual(['Bo mentioned you']);

    // Stands in for the click on a desktop that the test does not have.
    await worker.evaluate(async () => {
      const { registration } = self as unknown as WorkerScope;
      const [notification] = await registration.getNotifications();
      self.dispatchEvent(Object.assign(new Event('notificationclick'), { notification, waitUntil: () => {} }));
    });
    await expect(getNote(page, 'One tree')).toBeVisible();
    expect(await getShown()).toEqual([]);
  });
});
