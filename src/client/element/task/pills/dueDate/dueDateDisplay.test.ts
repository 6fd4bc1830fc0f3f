import { expect, it } from 'vitest';
import { getDueDateClass, getDueDatePillContent } from './dueDateDisplay.ts';

const NOW = +new Date(2027, 2, 10, 11);

it.each([
  [10, true, false, 'Due 2 hours ago', 'overdue'],
  [10, true, true, 'Due today (9am)', 'completed'],
  [10, false, false, 'Due today', 'due-today'],
  [9, false, false, 'Due yesterday', 'overdue'],
  [11, true, false, 'Due tomorrow (9am)', 'due-future'],
  [20, false, false, 'Due 20 Mar', 'due-future'],
])(
  'at 11 on 10 March, 9am on day %i (time: %s, complete: %s) reads %j',
  (day, hasDueDateTime, isComplete, text, state) => {
    const due = { dueDate: new Date(2027, 2, day, 9).toISOString(), hasDueDateTime, dueReminder: 'none' } as const;
    expect([getDueDatePillContent(due, isComplete, NOW), getDueDateClass(due, isComplete, NOW)]).toEqual([text, state]);
  },
);

it.each([
  ['2027-03-10T23:30:00.000-11:00', 'Due today'],
  ['2027-03-10T00:30:00.000+13:00', 'Due today'],
  ['2027-03-09T23:30:00.000-11:00', 'Due yesterday'],
])('shows the day of %s, wherever that was chosen', (dueDate, text) => {
  const due = { dueDate, hasDueDateTime: false, dueReminder: 'none' } as const;
  const state = text === 'Due today' ? 'due-today' : 'overdue';
  expect([getDueDatePillContent(due, false, NOW), getDueDateClass(due, false, NOW)]).toEqual([text, state]);
});
