import { expect, it } from 'vitest';
import type { ElementLocation } from '../elementModel.ts';
import { isMoveMeaningful } from './elementMetadataUtil.ts';
import { compareQuorvineVersions, getNextVersionId, VersionComparisonResult } from './elementVersionComparisonUtils.ts';
import { createNextVersionId } from './elementVersionUtils.ts';

it.each([
  ['qsid-ab12', 'xy-5', 'ab12-6'],
  ['a-b-c9', undefined, 'c9-2'],
  ['x-ab_c', 'ab-007', 'anon-8'],
])('session %s follows version %s with %s', (sessionId, previousId, expected) => {
  expect(createNextVersionId(sessionId, previousId)).toBe(expected);
});

it.each([
  ['A-3', 'A-3', 'A-4', 'USE_NEW_VERSION_ID', 'A-4'],
  ['A-5', 'A-3', 'A-4', 'IGNORE_CHANGE', undefined],
  ['A-5', 'A-3', 'B-1', 'VERSION_CONFLICT', 'B-1'],
  ['A-3', 'A-5', undefined, 'OUTDATED_SERVER_VERSION', 'server-4'],
  ['B-3', 'A-3', 'A-4', 'VERSION_CONFLICT', 'A-4'],
  [undefined, undefined, 'A-1', 'USE_NEW_VERSION_ID', 'A-1'],
  ['B-3', undefined, 'A-1', 'VERSION_CONFLICT', 'A-1'],
  ['B-3', undefined, undefined, 'CREATE_SERVER_VERSION', 'server-4'],
] as const)('holding %s, a change from %s to %s is %s and leaves %s', (current, modified, next, name, expected) => {
  const result = compareQuorvineVersions({ title: null }, current, modified, next);
  expect(result).toBe(VersionComparisonResult[name]);
  expect(getNextVersionId(result, current, next)).toBe(expected);
});

const place = (section: 'CANVAS' | 'INBOX', position = {}): ElementLocation => ({ parentId: 'b', section, position });

it.each([
  ['a nudge', place('CANVAS', { x: 1, y: 1 }), place('CANVAS', { x: 7, y: 8 }), false],
  ['ten grid units', place('CANVAS', { x: 1, y: 1 }), place('CANVAS', { x: 7, y: 9 }), true],
  ['another place in a list', place('INBOX', { score: 1 }), place('INBOX', { score: 2 }), true],
  ['another section', place('INBOX'), place('CANVAS'), true],
  ['a move from nowhere', undefined, place('CANVAS', { x: 99 }), false],
])('judges %s', (_name, from, location, expected) => {
  expect(isMoveMeaningful({ id: 'a', from, location })).toBe(expected);
});
