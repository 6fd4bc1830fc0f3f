/*
 * Checks which actions move the time of the last save.
 */
import { expect, it } from 'vitest';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { FAKE_SAVE, lastSavedReducer } from './lastSavedReducer.ts';

it.each([
  [{ type: ELEMENT_UPDATE, sync: true, timestamp: 2 }, 2],
  [{ type: FAKE_SAVE, timestamp: 2 }, 2],
  [{ type: ELEMENT_UPDATE, timestamp: 2 }, 1],
  [{ type: ELEMENT_UPDATE, sync: true }, 1],
  [{ type: 'COMMENTS_ADD', sync: true, timestamp: 2 }, 1],
])('after %j the last save is at %d', (action, expected) => {
  // Starting from 1, an unchanged 1 means that the action is no save or has no timestamp.
  expect(lastSavedReducer(1, action)).toBe(expected);
});
