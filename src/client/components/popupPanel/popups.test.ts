import { expect, it } from 'vitest';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { DRAG_START } from '../../utils/dnd/draggingConstants.ts';
import { closePopup, openPopup, togglePopup } from './popupActions.ts';
import { activePopupSelector } from './popupOpenSelector.ts';

const UPDATE = 'electronUpdateRequired';

it.each([
  ['a plain close', closePopup('search'), []],
  ['a close of one', closePopup('search', false), ['color', UPDATE]],
  ['a toggle', togglePopup('search'), ['color', UPDATE]],
  ['a toggle of one without predicate', togglePopup('color'), ['color', UPDATE, 'search']],
  ['a drag', { type: DRAG_START, ids: [] }, [UPDATE, 'search']],
  ['a remote navigation', { type: USER_NAVIGATE, remote: true, userId: 'other' }, ['color', UPDATE, 'search']],
  ['a move', { type: 'ELEMENT_MOVE_MULTI', moves: [] }, [UPDATE]],
  ['a remote move', { type: 'ELEMENT_MOVE_MULTI', remote: true, moves: [] }, ['color', UPDATE, 'search']],
  ['a shift', { type: 'ELEMENT_MOVE_MULTI', moveOperation: 'COLLISION', moves: [] }, ['color', UPDATE, 'search']],
  ['the greeting of a new connection', { type: USER_NAVIGATE, persist: false }, ['color', UPDATE, 'search']],
])('leaves the right popups open after %s', (_name, action, expected) => {
  const state = stateAfter(openPopup('search'), openPopup('color', null), openPopup(UPDATE, null), action);
  expect([...activePopupSelector(state).keys()].sort()).toEqual(expected);
});
