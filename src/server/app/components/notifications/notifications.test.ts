import { expect } from 'vitest';
import { create, it, type Scene, update } from '../../../testing/sharedBoard.ts';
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

it('hands out a missed reminder once, and none for a completed to-do', ({ scene }) => {
  const { seed, boardId, bob, stores } = scene;
  const content = {
    showDueDate: true,
    dueDate: '2020-01-02T00:00:00Z',
    dueReminderTimestamp: 1000,
    assignments: [{ assigneeId: bob.userId }],
  };
  const elementId = seed.add('TASK', boardId, { content });
  seed.add('TASK', boardId, { content: { ...content, isComplete: true } });

  expect(takeDueReminders(stores)).toMatchObject([{ userId: bob.userId, details: { reminders: [{ elementId }] } }]);
  expect(takeDueReminders(stores)).toEqual([]);
});
