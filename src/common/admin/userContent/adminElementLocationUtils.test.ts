/*
 * Checks that a deletion counts as accidental only if the element lies in the deleted section, is
 * marked as safe to delete and has a content summary that is not empty.
 */
import { expect, it } from 'vitest';
import type { AdminElement } from '../../api/adminApi.ts';
import { isAccidentalDeletion } from './adminElementLocationUtils.ts';

/**
 * Meets all the conditions. Each failing case below replaces one field, so that field alone
 * decides the result.
 */
const lost: AdminElement = {
  _id: 'a',
  elementType: 'CARD',
  location: { parentId: 'b', section: 'DELETED' },
  meta: { safeToDelete: true },
  contentSummary: 'Milk',
};

it.each([
  ['one that held a text', {}, true],
  ['an empty one', { contentSummary: '' }, false],
  ['one that was not marked', { meta: {} }, false],
  ['one without details', { meta: undefined }, false],
  ['one in the trash', { location: { parentId: 'b-trash', section: 'TRASH' } }, false],
] satisfies [string, Partial<AdminElement>, boolean][])(
  'tells an accident from a wish: %s',
  (_case, fields, expected) => expect(isAccidentalDeletion({ ...lost, ...fields })).toBe(expected),
);
