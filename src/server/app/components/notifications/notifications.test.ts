import { mkdtemp } from 'node:fs/promises';
import { join } from 'node:path';
import { range } from 'es-toolkit';
import { afterEach, beforeEach, describe, expect, vi } from 'vitest';
import { DUPLICATE_ELEMENTS_ROUTE } from '#common/api/elementsApi.ts';
import type { NotificationsResponse } from '#common/api/notificationsApi.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import { DAY, HOUR, MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { startService } from '#server/service.ts';
import { getMailsTo, noteOutboxKey } from '#server/testing/apiClient.ts';
import { create, inTrash, it, move, onCanvas, remove, type Scene, update } from '#server/testing/sharedBoard.ts';
import { getNewlyMentionedIds, quoteWithMentions } from './mentions.ts';
import { takeDueReminders } from './reminders.ts';

const naming = (text: string, ...userIds: string[]) => ({
  type: 'doc',
  content: [
    {
      type: 'paragraph',
      content: [
        { type: 'text', text },
        ...userIds.map((userId) => ({
          type: 'text',
          text: '@',
          marks: [{ type: 'textMention', attrs: { userId, mentionKey: userId } }],
        })),
      ],
    },
  ],
});

const unviewed = ({ stores }: Scene, { userId }: { userId: string }) => stores.notifications.getUnviewed(userId);

// With the clock standing still, a round is told in one go.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] }));
afterEach(() => void vi.useRealTimers());

/** What the person has not yet seen of one kind, once the notifier has ended its round. */
function heard(scene: Scene, person: { userId: string }, type: string) {
  vi.advanceTimersByTime(10 * SECOND);
  return unviewed(scene, person).filter((notification) => notification.type === type);
}

/** Goes on with the notifier's rounds as if so much time had passed. */
function goOnAfter(time: number, rounds = 1) {
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + time);
  vi.advanceTimersByTime(rounds * 10 * SECOND);
  clock.mockRestore();
}

const arrive = (boardId: string) => ({ type: 'USER_NAVIGATE', newBoardId: boardId, persist: true });
const assign = (id: string, { userId }: { userId: string }) => update(id, { assignments: [{ assigneeId: userId }] });

async function shareWithEve({ ann, eve, boardId, stores, request }: Scene) {
  stores.users.update(ann.userId, { isEmailVerified: true });
  stores.users.update(eve.userId, { isEmailVerified: true });
  await request(`elements/${boardId}/share`, { token: ann.token, body: { addNewUserEmails: [eve.email] } });
}

it('tells of a mention once, and only those who read the board; comments merge', async ({ scene }) => {
  const { ann, bob, eve, noteId, boardId, newId } = scene;
  for (const text of ['Oak', 'Oak?'])
    await ann.send(update(noteId, { textContent: naming(text, ann.userId, bob.userId, eve.userId) }));
  const threadId = newId();
  await ann.send(create(threadId, boardId, 'COMMENT_THREAD'));
  for (const text of ['One', 'Two'])
    await ann.send({ type: 'COMMENTS_ADD', _id: `cm_${newId()}`, threadId, text: naming(text) });

  const ofType = (type: string) => unviewed(scene, bob).filter((notification) => notification.type === type);
  await expect.poll(() => ofType('COMMENT')).toMatchObject([{ details: { commentCount: 2, text: 'Two' } }]);
  expect(ofType('MENTION')).toHaveLength(1);
  expect([...unviewed(scene, ann), ...unviewed(scene, eve)]).toEqual([]);

  const mark = { type: 'NOTIFICATIONS_MARK_SEEN', notificationIds: [ofType('MENTION')[0]._id], viewedTimestamp: 5 };
  await eve.send({ ...mark, userId: bob.userId });
  expect(ofType('MENTION')).toHaveLength(1);
  await bob.send(mark);
  expect(ofType('MENTION')).toEqual([]);
});

it('mails sixty things that others do in an hour, and the beginning of a title', async ({ scene }) => {
  const { ann, bob, boardId, newId, seed, origin } = scene;
  for (let count = 0; count < 62; count++) {
    const threadId = seed.add(
      'COMMENT_THREAD',
      seed.add('BOARD', boardId, { content: { title: 'Oak '.repeat(1000) } }),
    );
    await ann.send({ type: 'COMMENTS_ADD', _id: `cm_${newId()}`, threadId, text: naming(`${count}`) });
  }
  await expect.poll(() => heard(scene, bob, 'COMMENT')).toHaveLength(62);
  goOnAfter(2 * MINUTE);
  const mails = (await getMailsTo(origin, bob.email)).filter(({ subject }) => subject.startsWith('Oak'));
  expect(mails).toHaveLength(60);
  expect(mails[0].subject.length).toBeLessThan(500);
});

describe('a mail', () => {
  const getMails = async ({ origin }: Pick<Scene, 'origin'>, { email }: { email: string }) =>
    (await getMailsTo(origin, email)).filter(({ subject }) => !subject.includes('verify'));

  it('tells after two minutes, and once, what its receiver has not seen by then', async ({ scene }) => {
    const { ann, bob, eve, seed, homeId, boardId, noteId, newId } = scene;
    seed.grant(boardId, eve.userId, 15);
    const [threadId, hiddenId] = [seed.add('COMMENT_THREAD', boardId), seed.add('CARD', boardId)];
    const [seen, rash, edited, last] = ['seen', 'rash', 'half', 'last'].map((text) => {
      return { type: 'COMMENTS_ADD', _id: `cm_${newId()}`, threadId, text: naming(text) };
    });
    for (const comment of [seen, rash, edited]) await ann.send(comment);
    await eve.send(last);
    await ann.send(update(noteId, { textContent: naming('Ask ', bob.userId) }));
    await ann.send(update(hiddenId, { textContent: naming('hidden', bob.userId) }));
    const [{ _id: notificationId }] = heard(scene, bob, 'COMMENT');
    const commentViews = [{ notificationId, commentId: seen._id }];
    await bob.send({ type: 'NOTIFICATIONS_MARK_ELEMENTS_SEEN', views: [], commentViews, timestamp: 5 });
    await ann.send({ type: 'COMMENTS_DELETE', _id: rash._id });
    await ann.send(move(hiddenId, onCanvas(homeId)));
    await ann.send({ type: 'COMMENTS_UPDATE', _id: edited._id, text: naming('whole') });
    await ann.send(update(noteId, { textContent: naming('Ask about the oaks ', bob.userId) }));

    goOnAfter(MINUTE);
    expect(await getMails(scene, bob)).toEqual([]);
    for (const time of [2 * MINUTE, 5 * MINUTE]) goOnAfter(time);
    const mails = await getMails(scene, bob);
    expect(mails.map(({ subject }) => subject).sort()).toEqual([
      expect.stringContaining('added 2 comments'),
      expect.stringContaining('mentioned you'),
    ]);
    const text = mails.map(({ html }) => html).join();
    const words = ['seen', 'rash', 'hidden', 'half', 'whole', 'last', 'about the oaks'];
    expect(words.filter((word) => text.includes(word))).toEqual(['whole', 'last', 'about the oaks']);
  });

  it('waits over a new start, and stays away from whoever has lost the board by then', async ({ scene }) => {
    const { ann, bob, eve, seed, stores, settings, boardId, noteId } = scene;
    seed.grant(boardId, eve.userId, 15);
    await ann.send(update(noteId, { textContent: naming('Ask ', bob.userId, eve.userId) }));
    expect([bob, eve].map((person) => heard(scene, person, 'MENTION').length)).toEqual([1, 1]);
    seed.grant(boardId, eve.userId, 0);

    const dataDir = await mkdtemp(join(settings.dataDir, 'copy-'));
    stores.db.run('VACUUM INTO ?', join(dataDir, 'quorvine.sqlite'));
    const restarted = await startService({ ...settings, dataDir });
    noteOutboxKey(restarted.origin, dataDir);
    goOnAfter(2 * MINUTE);
    expect([await getMails(restarted, bob), await getMails(restarted, eve)]).toMatchObject([[{}], []]);
    await restarted.close();
  });

  it('reminds of the own to-dos however often somebody else has changed others', async ({ scene }) => {
    const { ann, bob, eve, seed, stores, boardId } = scene;
    seed.grant(boardId, eve.userId, 15);
    const due = { showDueDate: true, dueDate: '2020-01-02T00:00:00Z', assignments: [{ assigneeId: bob.userId }] };
    const remindBy = ({ userId }: typeof ann, textContent: string, count: number) => {
      const meta = { modifiedBy: userId };
      const id = seed.add('TASK', boardId, { content: { ...due, textContent }, meta });
      for (let time = 1; time <= count; time++) {
        seed.change(id, { content: { ...due, textContent, dueReminderTimestamp: time } });
        vi.advanceTimersByTime(10 * SECOND);
      }
    };
    remindBy(eve, 'Buy this', 62);
    remindBy(ann, 'Water the oaks', 2);
    const texts = (await getMails(scene, bob)).map(({ html }) => html);
    const countOf = (words: string) => texts.filter((html) => html.includes(words)).length;
    expect([countOf('Buy this'), countOf('Water the oaks')]).toEqual([60, 2]);
    expect(stores.notifications.getUnviewed(bob.userId)).toHaveLength(1);
  });
});

it('tells whoever was removed nothing that is written after it', async ({ scene }) => {
  const { ann, bob, seed, stores, boardId, noteId, newId, origin } = scene;
  await bob.send({ type: 'BOARD_NOTIFICATION_PREFERENCES_SET', boardId, preferences: { subscribed: true } });
  const threadId = seed.add('COMMENT_THREAD', boardId);
  const ids = [`cm_${newId()}`, `cm_${newId()}`];
  for (const _id of ids) await ann.send({ type: 'COMMENTS_ADD', _id, threadId, text: naming('Hello') });
  await ann.send(update(noteId, { textContent: 'Hello' }));
  expect([heard(scene, bob, 'COMMENT'), heard(scene, bob, 'BOARD_UPDATE')]).toMatchObject([[{}], [{}]]);

  seed.grant(boardId, bob.userId, 0);
  await bob.take();
  await ann.send(update(boardId, { title: 'Secret' }));
  await ann.send({ type: 'COMMENTS_UPDATE', _id: ids[0], text: naming('Secret') });
  await ann.send({ type: 'COMMENTS_DELETE', _id: ids[1] });
  await ann.send(update(noteId, { textContent: naming('Secret', bob.userId) }));
  goOnAfter(2 * MINUTE);
  goOnAfter(2 * DAY, HOUR / (10 * SECOND));

  const told = [await bob.take(), unviewed(scene, bob), await getMailsTo(origin, bob.email)];
  expect(JSON.stringify(told)).not.toContain('Secret');
  expect(stores.notifications.getAbout([boardId], [threadId])).toEqual([]);
});

it('hands out missed reminders once, to those who may see the to-do, and none for a completed one', ({ scene }) => {
  const { seed, boardId, ann, bob, eve, stores } = scene;
  const content = {
    showDueDate: true,
    dueDate: '2020-01-02T17:00:00.000-08:00',
    dueReminderTimestamp: 1000,
    assignments: [{ assigneeId: bob.userId }],
  };
  for (const textContent of ['Dig', 'Sow']) seed.add('TASK', boardId, { content: { ...content, textContent } });
  seed.add('TASK', boardId, { content: { ...content, isComplete: true } });
  const isEves = { textContent: 'Mow', assignments: [{ assigneeId: eve.userId }] };
  seed.add('TASK', boardId, { content: { ...content, ...isEves }, meta: { creator: ann.userId } });

  expect(takeDueReminders(stores)).toMatchObject([
    { userId: bob.userId, details: { reminders: [{ text: 'Dig', dueDay: '2020-01-02' }, { text: 'Sow' }] } },
    { userId: ann.userId, details: { reminders: [{ text: 'Mow' }] } },
  ]);
  expect(takeDueReminders(stores)).toEqual([]);
});

it('takes a reminder back with the due date of which it speaks', async ({ scene }) => {
  const { ann, bob, boardId, seed } = scene;
  const due = { showDueDate: true, dueDate: '2020-01-02T00:00:00Z', dueReminderTimestamp: 1000 };
  const content = { ...due, textContent: 'Dig', assignments: [{ assigneeId: bob.userId }] };
  const [dig, sow] = ['Dig', 'Sow'].map((textContent) =>
    seed.add('TASK', boardId, { content: { ...content, textContent } }),
  );
  const readReminders = () =>
    heard(scene, bob, 'BOARD_TASKS_REMINDER').flatMap(({ details }) => details?.reminders?.map(({ text }) => text));
  expect(readReminders()).toEqual(['Dig', 'Sow']);

  await ann.send(update(dig, { dueDate: null, dueReminderTimestamp: null }));
  await expect.poll(readReminders).toEqual(['Sow']);
  await ann.send(update(sow, { dueDate: '2040-01-02T00:00:00Z' }));
  await expect.poll(readReminders).toEqual([]);
});

it('tells an assignee who may read the board, by mail too until that is switched off', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, stores, origin } = scene;
  const [dig, sow, mow] = ['Dig', 'Sow', 'Mow'].map((textContent) =>
    seed.add('TASK', boardId, { content: { textContent } }),
  );
  const getMails = async ({ email }: { email: string }) =>
    (await getMailsTo(origin, email)).filter(({ subject }) => subject.includes('assigned'));

  for (const action of [assign(dig, bob), assign(dig, bob), assign(mow, eve)]) await ann.send(action);
  expect(heard(scene, bob, 'ASSIGNMENT')).toHaveLength(1);
  goOnAfter(2 * MINUTE);
  stores.users.update(bob.userId, { settings: { emailPreferences: COMMUNICATION_PREFERENCES.MENTIONS } });
  await ann.send(assign(sow, bob));

  expect(heard(scene, bob, 'ASSIGNMENT')).toMatchObject([
    { details: { assignments: [{ text: 'Sow' }, { text: 'Dig' }] } },
  ]);
  goOnAfter(2 * MINUTE);
  expect(await getMails(bob)).toMatchObject([
    {
      html: expect.stringContaining('Dig'),
      links: [expect.stringContaining(boardId), expect.stringContaining('unsubscribe')],
    },
  ]);
  expect([...unviewed(scene, eve), ...(await getMails(eve))]).toEqual([]);
});

it('tells nobody whom only a copy names', async ({ scene }) => {
  const { ann, bob, seed, boardId, newId, request } = scene;
  const content = { textContent: naming('Dig', bob.userId), assignments: [{ assigneeId: bob.userId }] };
  const originalElementId = seed.add('COLUMN', boardId);
  seed.add('TASK', originalElementId, { content });

  await ann.send(create(newId(), boardId, 'TASK', content));
  const copy = { originalElementId, newElementId: newId(), newElementLocation: onCanvas(boardId) };
  expect((await request(DUPLICATE_ELEMENTS_ROUTE, { token: ann.token, body: { elements: [copy] } })).status).toBe(200);
  expect(['BOARD_TASKS_UPDATE', 'ASSIGNMENT', 'MENTION'].map((type) => heard(scene, bob, type).length)).toEqual([
    1, 0, 0,
  ]);
});

it('tells of access given and taken once each, and of nothing afterwards', async ({ scene }) => {
  const { ann, eve, boardId, noteId, request } = scene;
  const unshare = () =>
    request(`elements/${boardId}/editors/${eve.userId}`, { token: ann.token, method: 'DELETE', body: {} });
  await shareWithEve(scene);
  await shareWithEve(scene);
  expect(heard(scene, eve, 'SHARE')).toMatchObject([{ elementId: boardId, actorIds: [ann.userId] }]);

  await ann.send(update(noteId, { textContent: 'While she may read' }));
  await unshare();
  await unshare();
  expect(heard(scene, eve, 'UNSHARE')).toHaveLength(1);
  expect(heard(scene, eve, 'BOARD_UPDATE')).toEqual([]);
});

it('tells who made changes that they have been seen, once', async ({ scene }) => {
  const { ann, bob, boardId, noteId } = scene;
  await ann.send(update(noteId, { textContent: 'New' }));
  await bob.send({ ...arrive(boardId), timestamp: Date.now() + 1 });
  expect(heard(scene, ann, 'BOARD_VIEW')).toMatchObject([{ actorIds: [bob.userId] }]);

  await ann.send({ type: 'NOTIFICATIONS_MARK_ALL_SEEN', viewedTimestamp: 5 });
  await bob.send(arrive(boardId));
  expect(heard(scene, ann, 'BOARD_VIEW')).toEqual([]);
});

it('tells the creator of a reaction, but not of its withdrawal', async ({ scene }) => {
  const { ann, bob, boardId, newId } = scene;
  const id = newId();
  const reactionLatest = { emojiCode: '1F44D' };
  const react = (updateType: string) =>
    bob.send({ ...update(id, { reactions: [] }, { updateType, reactionLatest }), silent: true });
  await ann.send(create(id, boardId));
  await react('REACTION');
  expect(heard(scene, ann, 'REACTION')).toMatchObject([{ details: { emojiCodes: ['1F44D'] } }]);

  await ann.send({ type: 'NOTIFICATIONS_MARK_ALL_SEEN', viewedTimestamp: 5 });
  await react('TOGGLE_REACTION');
  expect(heard(scene, ann, 'REACTION')).toEqual([]);
});

it('answers whoever holds a board only by its link, and tells them of edits once they ask for it', async ({
  scene,
}) => {
  const { ann, eve, seed, stores, boardId, noteId, newId } = scene;
  const link = seed.publish(boardId, { value: 15 });
  const tokens = [await stores.permissionTokens.issue(link)];
  await eve.send({ ...arrive(boardId), tokens });
  const threadId = seed.add('COMMENT_THREAD', boardId);
  const comment = (text: string) => ({ type: 'COMMENTS_ADD', _id: `cm_${newId()}`, threadId, text: naming(text) });

  await ann.send(comment('Oak?'));
  await ann.send(update(noteId, { textContent: 'New' }));
  expect(heard(scene, eve, 'COMMENT')).toEqual([]);
  await eve.send({ ...comment('Pine!'), tokens });
  await ann.send(comment('Fine'));
  expect(heard(scene, eve, 'COMMENT')).toMatchObject([{ isReply: true, details: { permissionId: link.id } }]);
  expect(heard(scene, eve, 'BOARD_UPDATE')).toEqual([]);

  await eve.send({ type: 'BOARD_NOTIFICATION_PREFERENCES_SET', boardId, preferences: { subscribed: true }, tokens });
  await ann.send(update(noteId, { textContent: 'Newer' }));
  expect(heard(scene, eve, 'BOARD_UPDATE')).toHaveLength(1);

  stores.permissions.save({ ...link, passwordHash: 'secret' });
  await ann.send(comment('In private'));
  expect(heard(scene, eve, 'COMMENT')).toMatchObject([{ details: { text: 'Fine' } }]);
});

it('collects edits, leaves out what is gone again, and spares who has muted a board above', async ({ scene }) => {
  const { ann, bob, seed, boardId, noteId, newId } = scene;
  const [kept, dropped] = [newId(), newId()];
  const edits = [create(kept, boardId), update(kept, { textContent: 'a' }), update(noteId, { textContent: 'b' })];
  for (const action of [...edits, create(dropped, boardId)]) await ann.send(action);
  // A mention is told at once, so by then the edits before it are collected.
  await ann.send(update(kept, { textContent: naming('', bob.userId) }));
  await expect.poll(() => unviewed(scene, bob)).toHaveLength(1);
  await ann.send(remove(dropped));

  expect(heard(scene, bob, 'BOARD_UPDATE').map(({ details }) => details?.elementChanges)).toEqual([
    {
      [kept]: expect.objectContaining({ message: 'CREATED' }),
      [noteId]: expect.objectContaining({ message: 'UPDATED' }),
    },
  ]);

  await bob.send({ type: 'NOTIFICATIONS_MARK_ALL_SEEN', viewedTimestamp: 5 });
  await bob.send({ type: 'BOARD_NOTIFICATION_PREFERENCES_SET', boardId, preferences: { subscribed: false } });
  const inside = newId();
  await ann.send(create(inside, seed.add('BOARD', boardId)));
  await ann.send(update(inside, { textContent: naming('', bob.userId) }));
  expect(heard(scene, bob, 'BOARD_UPDATE')).toEqual([]);
  expect(heard(scene, bob, 'MENTION')).toHaveLength(1);
});

it('calls what a redo brings back added, with all that lies in it', async ({ scene }) => {
  const { ann, bob, seed, boardId, newId, removeWhole } = scene;
  const id = newId();
  await ann.send(create(id, boardId, 'COLUMN'));
  const childId = seed.add('CARD', id, { content: { textContent: 'Oak' } });
  await ann.send(removeWhole(id));
  heard(scene, bob, 'BOARD_UPDATE');

  await ann.send(create(id, boardId, 'COLUMN'));
  const added = expect.objectContaining({ message: 'CREATED' });
  expect(heard(scene, bob, 'BOARD_UPDATE')).toMatchObject([
    { details: { elementChanges: { [id]: added, [childId]: added } } },
  ]);
});

it('tells several editors together, and each of them only what the others did', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, noteId, newId } = scene;
  seed.grant(boardId, eve.userId, 15);
  const [id, otherId] = [newId(), seed.add('CARD', boardId)];
  await ann.send(create(id, boardId));
  for (const each of [id, otherId]) await bob.send(update(each, { textContent: 'b' }));
  await ann.send(update(noteId, { textContent: 'a' }));

  const by = ({ userId }: { userId: string }, message: string) =>
    expect.objectContaining({ modifiedBy: userId, message });
  const told = [eve, bob, ann].map((person) =>
    heard(scene, person, 'BOARD_UPDATE').map(({ actorIds, details }) => ({ actorIds, ...details?.elementChanges })),
  );
  expect(told).toEqual([
    [
      {
        actorIds: [ann.userId, bob.userId],
        ...{ [id]: by(ann, 'CREATED'), [noteId]: by(ann, 'UPDATED'), [otherId]: by(bob, 'UPDATED') },
      },
    ],
    [{ actorIds: [ann.userId], [id]: by(ann, 'CREATED'), [noteId]: by(ann, 'UPDATED') }],
    [{ actorIds: [bob.userId], [id]: by(bob, 'UPDATED'), [otherId]: by(bob, 'UPDATED') }],
  ]);
});

it('says who has added something until that is seen, and then who has changed it', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, newId } = scene;
  seed.grant(boardId, eve.userId, 15);
  const id = newId();
  await ann.send(create(id, boardId));
  const [{ _id: notificationId }] = heard(scene, eve, 'BOARD_UPDATE');
  const changeByBob = async () => {
    await bob.send(update(id, { textContent: newId() }));
    return heard(scene, eve, 'BOARD_UPDATE')[0];
  };
  expect(await changeByBob()).toMatchObject({
    ...{
      actorIds: [ann.userId],
      details: { elementChanges: { [id]: { message: 'CREATED', modifiedBy: ann.userId } } },
    },
  });
  const views = [{ notificationId, elementId: id }];
  await eve.send({ type: 'NOTIFICATIONS_MARK_ELEMENTS_SEEN', views, commentViews: [], timestamp: 5 });
  expect(await changeByBob()).toMatchObject({
    details: { elementChanges: { [id]: { message: 'UPDATED', modifiedBy: bob.userId } } },
  });
});

it('names no longer whoever has thrown away all that they had added', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, newId, removeWhole } = scene;
  seed.grant(boardId, eve.userId, 15);
  const [kept, dropped] = [newId(), newId()];
  await ann.send(create(kept, boardId));
  await bob.send(create(dropped, boardId));
  expect(heard(scene, eve, 'BOARD_UPDATE')).toMatchObject([{ actorIds: [bob.userId, ann.userId] }]);

  await bob.send(removeWhole(dropped));
  expect(heard(scene, eve, 'BOARD_UPDATE')).toMatchObject([{ actorIds: [ann.userId] }]);
});

it('counts a move as news that leads to another section, or ten grid units away', async ({ scene }) => {
  const { ann, bob, seed, boardId } = scene;
  const location = { parentId: boardId, section: 'CANVAS' as const, position: { x: 0, y: 0 } };
  const [nudged, carried, filed] = [0, 1, 2].map(() => seed.add('CARD', boardId, { location }));
  await ann.send(move(nudged, { ...location, position: { x: 9, y: 0 } }));
  await ann.send(move(carried, { ...location, position: { x: 6, y: 8 } }));
  await ann.send(move(filed, { ...location, section: 'INBOX' }));

  const [notification] = heard(scene, bob, 'BOARD_UPDATE');
  expect(Object.keys(notification?.details?.elementChanges ?? {}).sort()).toEqual([carried, filed].sort());
});

it('takes back the words of a deleted comment, and the notification with the last one', async ({ scene }) => {
  const { ann, bob, seed, boardId, newId } = scene;
  const threadId = seed.add('COMMENT_THREAD', boardId);
  const [first, second] = [`cm_${newId()}`, `cm_${newId()}`];
  await ann.send({ type: 'COMMENTS_ADD', _id: first, threadId, text: naming('Ask @ ', ann.userId) });
  await ann.send({ type: 'COMMENTS_ADD', _id: second, threadId, text: naming('Rash words') });
  const [{ _id }] = heard(scene, bob, 'COMMENT');

  await ann.send({ type: 'COMMENTS_DELETE', _id: second });
  expect(heard(scene, bob, 'COMMENT')).toMatchObject([
    { _id, details: { commentCount: 1, text: 'Ask @ @', mentionRanges: [{ offset: 6, length: 1 }] } },
  ]);
  await ann.send({ type: 'COMMENTS_DELETE', _id: first });
  expect(heard(scene, bob, 'COMMENT')).toEqual([]);
  expect((await bob.take()).at(-1)).toMatchObject({ type: 'NOTIFICATIONS_REMOVE', notificationIds: [_id] });
});

it('reads only those of a busy board’s notifications that speak of what is deleted', async ({ scene }) => {
  const { ann, bob, seed, stores, boardId, noteId } = scene;
  const details = { elementChanges: { [noteId]: { elementType: 'CARD', message: 'UPDATED', modifiedBy: ann.userId } } };
  for (let time = 1; time <= 300; time++)
    stores.notifications.save({
      ...{ _id: `n${time}`, type: 'BOARD_UPDATE', userId: bob.userId, elementId: boardId, timestamp: time },
      ...{ viewedTimestamp: time, details: details as Notification['details'] },
    });
  const goneId = seed.add('CARD', boardId);
  const readRows = vi.spyOn(stores.db, 'all');
  await ann.send(remove(goneId));
  expect(heard(scene, bob, 'BOARD_UPDATE')).toEqual([]);
  expect(readRows.mock.results.reduce((count, { value }) => count + value.length, 0)).toBeLessThan(100);
});

it.for([
  ['COLUMN', 'deleted'],
  ['COLUMN', 'trashed'],
  ['BOARD', 'deleted'],
  ['BOARD', 'trashed'],
] as const)('takes back a mention inside a %s that is %s', async ([type, fate], { scene }) => {
  const { ann, bob, seed, boardId, noteId } = scene;
  const holderId = seed.add(type, boardId);
  for (const id of [seed.add('CARD', holderId), noteId])
    await ann.send(update(id, { textContent: naming(id, bob.userId) }));
  expect(heard(scene, bob, 'MENTION')).toHaveLength(2);

  await ann.send(fate === 'deleted' ? remove(holderId) : move(holderId, inTrash(boardId)));
  expect(heard(scene, bob, 'MENTION')).toMatchObject([{ details: { text: `${noteId}@` } }]);
});

it.for([
  { age: DAY + 1, isChanged: true, isOpened: false, count: 1 },
  { age: DAY - HOUR, isChanged: true, isOpened: false, count: 0 },
  { age: DAY + 1, isChanged: false, isOpened: false, count: 0 },
  { age: DAY + 1, isChanged: true, isOpened: true, count: 0 },
])('reminds of a share: %j', async ({ age, isChanged, isOpened, count }, { scene }) => {
  const { ann, eve, boardId, noteId, stores, origin } = scene;
  await shareWithEve(scene);
  stores.notifications.save({ ...heard(scene, eve, 'SHARE')[0], timestamp: Date.now() - age });
  if (isChanged) await ann.send(update(noteId, { textContent: 'New' }));
  if (isOpened) await eve.send(arrive(boardId));

  vi.advanceTimersByTime(2 * HOUR);
  expect(heard(scene, eve, 'SHARE_REMINDER')).toHaveLength(count);
  expect((await getMailsTo(origin, eve.email)).filter(({ html }) => html.includes('Edited 1 note'))).toHaveLength(
    count,
  );
});

it('pages through, and marks, nothing but one’s own', async ({ scene }) => {
  const { bob, eve, boardId, stores, request } = scene;
  for (let timestamp = 1; timestamp <= 52; timestamp++) {
    stores.notifications.save({
      _id: `n${timestamp}`,
      type: 'SHARE',
      userId: bob.userId,
      elementId: boardId,
      timestamp,
    });
  }
  const get = async ({ token }: { token: string }, query: string) =>
    (await request<NotificationsResponse>(`notifications?${query}`, { token })).body;
  const observe = (observedTimestamp: number) => ({
    type: 'NOTIFICATIONS_MARK_OBSERVED',
    notificationIds: ['n1'],
    observedTimestamp,
  });
  await eve.send(observe(6));
  for (const time of [7, 8]) await bob.send(observe(time));

  const newest = await get(bob, 'after=0');
  expect([newest.notifications.length, newest.notifications[0]._id, newest.hasMore]).toEqual([50, 'n52', true]);
  expect(await get(bob, 'before=3')).toMatchObject({
    notifications: [{ _id: 'n2' }, { observedTimestamp: 7 }],
    hasMore: false,
  });
  expect((await get(eve, 'ids=n1')).notifications).toEqual([]);
});

it('names a new board by the title that it got afterwards, and a viewed one by what lies above it', async ({
  scene,
}) => {
  const { ann, bob, boardId, newId } = scene;
  const id = newId();
  await ann.send(create(id, boardId, 'BOARD'));
  await ann.send(update(id, { title: 'Shed' }));
  await bob.send(create(newId(), id));
  await ann.send(arrive(id));

  expect(heard(scene, bob, 'BOARD_UPDATE')).toMatchObject([
    { details: { elementChanges: { [id]: { message: 'CREATED', title: 'Shed' } } } },
  ]);
  expect(heard(scene, bob, 'BOARD_VIEW')).toMatchObject([{ details: { ancestorIds: [boardId] } }]);
});

it('finds the mentions of a block-format text behind an emoji', () => {
  const blocks = [
    { text: 'Bo', entityRanges: [] },
    { text: '🌳 Bo?', entityRanges: [{ offset: 2, length: 2, key: 0 }] },
  ];
  const { text, mentionRanges } = quoteWithMentions({ blocks, entityMap: { 0: { data: { mention: { id: 'bo' } } } } });
  expect(mentionRanges).toEqual([{ offset: text.lastIndexOf('Bo'), length: 2 }]);
});

it('reads a text at once however many mentions it has, and however often they lead back', () => {
  const count = 60_000;
  const mentions = range(count).map((id) => [id, { data: { mention: { id: `${id}` } } }]);
  const entityRanges = range(count).map((key) => ({ key, offset: key % 2 ? 0 : count, length: 0 }));
  const text = { blocks: [{ text: 'a'.repeat(count), entityRanges }], entityMap: Object.fromEntries(mentions) };
  expect(getNewlyMentionedIds(undefined, text)).toHaveLength(count);
  expect(quoteWithMentions(text).text).toHaveLength(300);
});

it.for([
  { emailPreferences: COMMUNICATION_PREFERENCES.ACTIVITY_DIGEST, count: 1 },
  { emailPreferences: COMMUNICATION_PREFERENCES.MENTIONS, count: 0 },
])('sums up a day once, at eight on the receiver’s clock: %j', async ({ emailPreferences, count }, { scene }) => {
  const { ann, bob, noteId, stores, origin } = scene;
  stores.users.update(bob.userId, { timezoneOffset: 300, settings: { emailPreferences } });
  await ann.send(update(noteId, { textContent: 'New' }));
  stores.notifications.save({ ...heard(scene, bob, 'BOARD_UPDATE')[0], timestamp: Date.parse('2100-01-01T20:00Z') });
  async function getDigestsAt(time: string) {
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.parse(time));
    vi.advanceTimersByTime(HOUR);
    clock.mockRestore();
    return (await getMailsTo(origin, bob.email)).filter(({ html }) => html.includes('changed 1 note'));
  }

  expect(await getDigestsAt('2100-01-02T12:59Z')).toHaveLength(0);
  for (const time of ['2100-01-02T13:00Z', '2100-01-02T14:00Z', '2100-01-03T14:00Z'])
    expect(await getDigestsAt(time)).toHaveLength(count);
});

it('forgets a notification after a year', async ({ scene }) => {
  const { ann, bob, noteId, stores } = scene;
  await ann.send(update(noteId, { textContent: 'New' }));
  const [notification] = heard(scene, bob, 'BOARD_UPDATE');
  for (const days of [364, 366])
    stores.notifications.save({ ...notification, _id: `${days}`, timestamp: Date.now() - days * DAY });

  vi.advanceTimersByTime(HOUR);

  expect(stores.notifications.getByIds(bob.userId, ['364', '366'])).toMatchObject([{ _id: '364' }]);
});
