import { expect, it } from 'vitest';
import { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { getActionChannels } from './actionChannels.ts';

const state = stateAfter(
  setCurrentUser({ _id: 'ann' } as UserRecord),
  loadTestElements(
    { id: 'home', elementType: ElementType.BOARD_TYPE, acl: { ann: 31 } },
    { id: 'inner', elementType: ElementType.BOARD_TYPE, location: onCanvas('home') },
    { id: 'note', location: onCanvas('inner') },
    { id: 'review', elementType: ElementType.BOARD_TYPE, acl: { ann: 9 } },
    { id: 'draft', location: onCanvas('review') },
    { id: 'thread', elementType: ElementType.COMMENT_THREAD_TYPE, location: onCanvas('review') },
  ),
);

const update = (entry: object) => ({ type: 'ELEMENT_UPDATE', updates: [entry] });
const move = (to: string, from: string) => ({
  type: 'ELEMENT_MOVE_MULTI',
  moves: [{ id: 'note', location: onCanvas(to), from: onCanvas(from) }],
});

it.each([
  ['an update of a note', update({ id: 'note' }), ['inner']],
  ['an update of a board', update({ id: 'inner' }), ['home', 'inner']],
  ['an update without the right', update({ id: 'draft' }), []],
  ['a reaction', update({ id: 'draft', updateType: 'REACTION' }), ['review']],
  ['a comment', { type: 'COMMENTS_ADD', threadId: 'thread' }, ['review']],
  ['a move between boards', move('inner', 'home'), ['inner', 'home']],
  ['a move into the trash', move('inner-trash', 'inner'), ['inner']],
  ['a deletion', { type: 'ELEMENT_DELETE', id: 'gone', elementType: 'CARD', location: onCanvas('inner') }, ['inner']],
  ['a selection', { type: 'ELEMENTS_SELECTED', ids: ['note'] }, ['inner-LIVE']],
  ['a selection with a comment', { type: 'ELEMENTS_SELECTED', ids: ['draft', 'thread'] }, ['review-LIVE']],
  ['letting go of what one may no longer change', { type: 'ELEMENTS_DESELECT_ALL', ids: ['draft'] }, ['review-LIVE']],
  ['a personal action', { type: 'USER_UPDATE', personal: true, userId: 'ann' }, ['ann-PERSONAL']],
])('addresses %s', (_name, action, channels) => {
  expect(getActionChannels(state, action)).toEqual(channels);
});
