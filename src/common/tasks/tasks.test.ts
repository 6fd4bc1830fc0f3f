import { expect, it } from 'vitest';
import { createTextNode } from '../documentEditor/conversion/convertSimpleString.ts';
import type { JsonMark } from '../documentEditor/jsonContent.ts';
import { getTaskNotes } from './taskContent.ts';
import { chooseReminder, getReminderTimestamp } from './taskReminders.ts';
import { readPastedTask, toTaskText } from './taskText.ts';

const inMarch = (day: number, hour: number, minute = 0) => +new Date(2027, 2, day, hour, minute);

it.each([
  ['none', inMarch(1, 0), null],
  ['0', inMarch(1, 0), inMarch(10, 17)],
  ['-10', inMarch(1, 0), inMarch(10, 16, 50)],
  ['9am', inMarch(1, 0), inMarch(10, 9)],
  ['9am_-1_day', inMarch(1, 0), inMarch(9, 9)],
  ['9am', inMarch(10, 11), null],
] as const)('times the reminder %j, unless its moment has passed', (dueReminder, now, expected) => {
  const due = { dueDate: new Date(inMarch(10, 17)).toISOString(), hasDueDateTime: true, dueReminder };
  expect(getReminderTimestamp(due, now)).toBe(expected);
});

it.each([
  ['2027-03-10T23:30:00.000-11:00', '10 Mar 2027'],
  ['2027-03-10T00:30:00.000+13:00', '10 Mar 2027'],
  ['2027-03-10T17:00:00.000Z', '11 Mar 2027'],
])('reads %s, which has no time, as %s in Tokyo', (dueDate, day) => {
  const due = { showDueDate: true, dueDate, hasDueDateTime: false, dueReminder: '9am' } as const;
  expect(getTaskNotes({ id: 'dig', elementType: 'TASK', content: due }, 'en-GB', 'Asia/Tokyo')).toBe(` (due ${day})`);
  if (!dueDate.endsWith('Z')) expect(getReminderTimestamp(due, 0)).toBe(inMarch(10, 9));
});

it.each([
  [true, '9am', undefined, '0'],
  [true, '9am', '9am', '9am'],
  [true, 'none', undefined, 'none'],
  [false, '-10', '-10', '9am'],
  [true, '9am', '-10', '-10'],
] as const)('with a time: %s, the reminder %j (picked: %j) becomes %j', (hasTime, current, picked, expected) => {
  expect(chooseReminder(hasTime, current, picked)).toBe(expected);
});

const STRIKE: JsonMark = { type: 'strike' };
const BOLD: JsonMark = { type: 'bold' };

it('takes a pasted line that is struck through as a finished to-do, with its other styles', () => {
  const line = toTaskText([createTextNode('a', [STRIKE]), createTextNode('b', [BOLD, STRIKE])]);
  const textContent = toTaskText([createTextNode('a'), createTextNode('b', [BOLD])]);
  expect(readPastedTask(line)).toEqual({ textContent, isComplete: true });
});

it.each([[[]], [[createTextNode('a', [STRIKE]), createTextNode('b')]]])('leaves the line %j open', (nodes) => {
  expect(readPastedTask(toTaskText(nodes))).toEqual({ textContent: toTaskText(nodes) });
});
