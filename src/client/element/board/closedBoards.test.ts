import { expect, it } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { loadTestElements, updateElementAcl } from '../../testing/elementActions.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { asyncResourceFetchError } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { closedBoardsMiddleware } from './closedBoardsMiddleware.ts';

const BLOCKED = -1;
const on = (parentId: string) => ({ location: onCanvas(parentId) });
const board = { elementType: 'BOARD' } as const;

function setUp() {
  const elements: Partial<QVElement>[] = [
    { id: 'home', ...board, location: undefined, acl: { ada: 31 } },
    { id: 'own note', ...on('home') },
    { id: 'clone', ...on('home'), elementType: 'CLONE', content: { linkTo: 'original' } },
    { id: 'shared', ...board, ...on('elsewhere'), acl: { bob: 31, ada: 15 } },
    { id: 'note', ...on('shared') },
    { id: 'original', ...on('shared') },
    { id: 'trashed', location: { parentId: 'shared-trash', section: 'TRASH', position: { addedDate: 1 } } },
    { id: 'inner', ...board, ...on('shared') },
    { id: 'inner note', ...on('inner') },
    { id: 'open', ...board, ...on('shared'), acl: { ada: 1 } },
    { id: 'open note', ...on('open') },
  ];
  const store = createAppStore(
    [createThunkMiddleware(), closedBoardsMiddleware],
    stateAfter(setCurrentUser({ _id: 'ada', clientId: '00000a' }), loadTestElements(...elements)),
  );
  return { ...store, heldIds: () => [...getElements(store.getState()).keys()].sort() };
}

const refusal = { id: 'shared', code: BOARD_ERROR.ACCESS_DENIED };

it.each([
  ['its access list', updateElementAcl({ id: 'shared', acl: { bob: 31, ada: BLOCKED } })],
  ['a refusal', asyncResourceFetchError('boards', [refusal], 1)],
])('drops a board that is closed by %s, with its trash, and keeps what stays open', (_name, action) => {
  const { dispatch, heldIds } = setUp();
  dispatch(action);
  expect(heldIds()).toEqual(['clone', 'home', 'open', 'open note', 'original', 'own note']);
});

it('keeps a board whose access list changes for somebody else', () => {
  const { dispatch, heldIds } = setUp();
  const before = heldIds();
  dispatch(updateElementAcl({ id: 'shared', acl: { bob: 31, ada: 1, eve: BLOCKED } }));
  expect(heldIds()).toEqual(before);
});
