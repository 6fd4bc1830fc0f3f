/*
 * Checks the wording, the due date classes and the board links of notifications. Most cases are
 * tables of input and expected result, fed with small notifications that a helper fills up with
 * defaults. Dates are either built on the local clock or carry a chosen day, so that the results
 * do not hang on the time zone of the machine that runs them.
 */
import { expect, it } from 'vitest';
import { HOUR } from '../utils/timeUtil.ts';
import { getNotificationBoardUrl } from './getNotificationBoardUrl.ts';
import { getNotificationMessage } from './notificationMessage.ts';
import type { ElementChangeEntry, Notification } from './notificationModel.ts';
import {
  getIsDueSoon,
  getNotificationReminderDueDateText,
  getReminderDueDateClass,
} from './notificationReminderUtils.ts';
import {
  buildChangesMessage,
  describeChangingUsers,
  getAllChangedElements,
  getChangesMessageFromSummary,
  parseChangedElementTypes,
} from './notificationUtils.ts';

/**
 * The given fields come last and replace the defaults, so a case names just what it is about.
 */
const build = (fields: Partial<Notification>): Notification => ({
  ...{ _id: 'n', type: 'COMMENT', userId: 'ann', elementId: 'garden', timestamp: 1 },
  ...fields,
});

// The leading space belongs to the message, which is why nothing to tell still gives a single
// space.
it.each([
  [1, 0, ' made 1 change'],
  [0, 2, ' added 2 comments'],
  [3, 1, ' made 3 changes and added 1 comment'],
  [0, 0, ' '],
])('tells of %i changes and %i comments', (otherChangesCount, commentChangesCount, message) => {
  expect(buildChangesMessage({ otherChangesCount, commentChangesCount })).toBe(message);
});

it('sums up changes by kind, type and person', () => {
  const changes: ElementChangeEntry[] = [
    { message: 'CREATED', elementType: 'BOARD', modifiedBy: 'bo' },
    { message: 'CREATED', elementType: 'ALIAS', modifiedBy: 'cy', children: [{ modifiedBy: 'bo' }] },
    { message: 'CREATED', elementType: 'COMMENT_THREAD', modifiedBy: 'gone' },
    { message: 'UPDATED', elementType: 'CARD', modifiedBy: 'bo' },
    { message: 'VIEWED', elementType: 'BOARD', children: [{ modifiedBy: 'cy' }] },
  ];
  const summary = parseChangedElementTypes(changes);
  // The alias is counted as a second board, and the viewed board is in neither group.
  expect(summary).toEqual({ created: { BOARD: 2, COMMENT_THREAD: 1 }, updated: { CARD: 1 } });
  // Four changes in total, less the one comment thread, leave three others.
  expect(getChangesMessageFromSummary(summary)).toBe(' made 3 changes and added 1 comment');
  // The child under the viewed board is left out, while the one under the created alias stays.
  expect(getAllChangedElements(changes)).toEqual([{ modifiedBy: 'bo' }]);

  const users = { bo: { _id: 'bo', name: { displayName: 'Bo Reed' } }, cy: { _id: 'cy', name: { displayName: 'Cy' } } };
  // "bo" made two changes but is named once, and "gone" is dropped because no such user is given.
  expect(describeChangingUsers(changes, users)).toBe('Bo Reed and Cy');
});

it.each([
  [-1, true, 'overdue'],
  [-1, false, 'due-today'],
  [1, true, 'due-today'],
  [24, true, 'due-future'],
])('marks a task that is due in %i hours (with a time: %s) as %s', (hours, hasTime, className) => {
  // Noon on the local clock leaves room on both sides, so an hour more or less stays on the same
  // day and 24 hours more reach the next.
  const timestamp = +new Date(2030, 4, 6, 12);
  const reminder = { elementId: 'dig', text: 'Dig', hasTime, dueDate: timestamp + hours * HOUR };
  const notification = build({ type: 'BOARD_TASKS_REMINDER', timestamp, details: { reminders: [reminder] } });
  expect(getReminderDueDateClass({ reminder, notification })).toBe(className);
  expect(getIsDueSoon({ notification })).toBe(className !== 'overdue');
});

it('names the day that was chosen, whatever the receiver’s clock shows', () => {
  // This instant is 01:00 UTC on 7 May. The two offsets lie eleven hours to one side of UTC and
  // nine to the other, so by the instant alone the receivers would be told different days.
  const dueDate = Date.parse('2030-05-06T17:00:00.000-08:00');
  const reminders = [{ elementId: 'dig', text: 'Dig', hasTime: false, dueDate, dueDay: '2030-05-06' }];
  const notification = build({ type: 'BOARD_TASKS_REMINDER', timestamp: dueDate, details: { reminders } });
  for (const timezoneOffset of [660, -540])
    expect(getNotificationMessage(notification, [], { timezoneOffset }).lines).toEqual(['6 May 2030: Dig']);
  expect(getNotificationReminderDueDateText(reminders[0])).toBe('6 May 2030');
});

/**
 * The entries can be empty, since the link is built from their keys.
 */
const change = (...ids: string[]) => ({ elementChanges: Object.fromEntries(ids.map((id) => [id, {}])) });

// The rows show in turn that threads go before changed elements, that a link which already has a
// query is continued with "&", that the board itself is not selected, and that twelve elements
// exceed the limit of ten and leave the plain link.
it.each([
  [{ commentThreadIds: ['thread'], ...change('note') }, '/garden?filter_ids=thread'],
  [{ ...change('a', 'b'), permissionId: 'link' }, '/garden?p=link&filter_ids=a,b'],
  [change('garden'), '/garden'],
  [change(...'abcdefghijkl'), '/garden'],
])('leads from %j to %s', (details, url) => {
  expect(getNotificationBoardUrl(build({ details }))).toBe(url);
});
