/*
 * Checks how activity is summed up the board hierarchy, how two entries on one element merge, and
 * which notifications leave marks.
 */
import { Map as ImMap } from 'immutable';
import { expect, it } from 'vitest';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { buildElementActivityMap } from './buildElementActivityMap.ts';
import type { ElementActivityEntry, ElementActivityType } from './elementActivityTypes.ts';
import { buildHierarchicalActivityMap, mergeElementActivityEntries } from './elementActivityUtils.ts';

/**
 * The type doubles as the notification id, so a merged list shows which entries went in and in
 * what order.
 */
const entry = (type: ElementActivityType, changeCount?: number): ElementActivityEntry => ({
  type,
  changeCount,
  actorIds: ['bo'],
  timestamp: 1,
  notificationIds: [type],
});

const notification = (fields: Partial<Notification>): Notification => ({
  _id: 'n',
  type: 'BOARD_UPDATE',
  userId: 'ada',
  elementId: 'pond',
  timestamp: 1,
  ...fields,
});

// The pond lies in the garden, has an alias at home, and holds an alias of the garden.
const PARENTS = { home: [], garden: ['home', 'pond'], pond: ['garden', 'home'], shed: ['home'] };

// Garden and pond are parents of each other, so the walk home has to cope with a cycle. In the
// third row the share counts 1 and the change 3, which makes 4. In the last one the note is not in
// the graph and adds nothing, leaving 2.
it.each([
  [{ pond: entry('ADD') }, 'ADD', 1],
  [{ pond: entry('SHARE'), shed: entry('SHARE') }, 'SHARE', 1],
  [{ shed: entry('SHARE'), pond: entry('CHANGE', 3) }, 'CHANGE', 4],
  [{ pond: entry('ADD'), garden: entry('UPDATE'), note: entry('ADD') }, 'CHANGE', 2],
])('counts each board once on the way home, row %#', (activity, type, changeCount) => {
  expect(buildHierarchicalActivityMap(activity, PARENTS).home).toMatchObject({ type, changeCount });
});

// A mention outranks both an update and an addition, whichever comes first. Two types without a
// rank become an UPDATE, and their common actor is listed once.
it.each([
  ['UPDATE', 'MENTION', { type: 'MENTION' }],
  ['MENTION', 'ADD', { type: 'MENTION' }],
  ['COMMENT', 'REACTION', { type: 'UPDATE', isElementChange: true, actorIds: ['bo'] }],
] as const)('merges %s and %s', (first, second, expected) => {
  expect(mergeElementActivityEntries(entry(first), entry(second))).toMatchObject({
    ...expected,
    notificationIds: [first, second],
  });
});

it('counts an element once however often it is named, and a new board on its own tile', () => {
  // The note comes back in the second notification, `looked` was merely viewed, and the shed is a
  // board.
  const elementChanges = {
    note: { message: 'CREATED' },
    looked: { message: 'VIEWED' },
    shed: { message: 'CREATED', elementType: 'BOARD' },
  } as const;
  const notifications = [
    notification({ details: { elementChanges } }),
    notification({ type: 'MENTION', details: { elementChanges: { note: {} }, commentChanges: { remark: {} } } }),
    notification({ type: 'BOARD_VIEW', details: { elementChanges: { other: {} } } }),
  ];
  const activity = buildElementActivityMap(notifications, ImMap(), 'home');

  // The pond's 2 are the note and the remark. The shed has its own entry instead, and neither
  // `looked` nor `other` appears.
  expect(Object.entries(activity).map(([id, { type, changeCount }]) => [id, type, changeCount])).toEqual([
    ['note', 'MENTION', undefined],
    ['shed', 'ADD', undefined],
    ['remark', 'MENTION', undefined],
    ['pond', 'CHANGE', 2],
  ]);
});

// The note was seen at 20: after an arrival at 10 it stays marked, after one at 30 it does not. In
// the first row the pond itself has no entry, since seen changes are not counted.
it.each([
  ['during this visit keeps its mark', 'pond', 10, ['note']],
  ['on an earlier visit has none', 'pond', 30, []],
  ['on another board has none', 'home', 10, []],
])('what was seen %s', (_, boardId, arrivalTime, markedIds) => {
  const seen = notification({ details: { elementChanges: { note: { seen: 20 } } } });
  expect(Object.keys(buildElementActivityMap([seen], ImMap([[boardId, arrivalTime]]), boardId))).toEqual(markedIds);
});
