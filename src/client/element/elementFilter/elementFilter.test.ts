import { expect, it } from 'vitest';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import { DOCUMENT_MODAL_EDITOR_KEY } from '#common/documents/documentConstants.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { closeInbox } from '../../inbox/inboxActions.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import { parseQuery } from '../../routing/locationUtils.ts';
import { locationChanged, replace } from '../../routing/routingActions.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { filterStateRoutingMiddleware } from '../../store/filterStateRoutingMiddleware.ts';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { dragEnd, dragStart } from '../../utils/dnd/draggingActions.ts';
import { fetchedAsyncResource } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { startEditingElement } from '../editing/currentlyEditingActions.ts';
import { deselectElements } from '../selection/selectionActions.ts';
import { clearElementFilter, setElementFilter } from './elementFilterActions.ts';
import { getElementFilterData, getIsElementFilteredOut } from './elementFilterSelector.ts';

const location = onCanvas('board', 0, 0);
const createStore = () =>
  createBoardStore(
    { id: 'column', elementType: 'COLUMN', location },
    { id: 'listed', location: { parentId: 'column', section: 'INBOX' }, content: { textContent: 'A CAFÉ terrace' } },
    { id: 'other', location, content: { textContent: 'terrace cafe' } },
    { id: 'clone', elementType: 'CLONE', location, content: { linkTo: 'listed' } },
    { id: 'otherClone', elementType: 'CLONE', location, content: { linkTo: 'other' } },
    { id: 'picture', elementType: 'IMAGE', location, content: { caption: 'cafe terrace', showCaption: false } },
  );

it('finds a phrase in what the board shows, and dims all but the hits and their columns', () => {
  const store = createStore();
  store.dispatch(setElementFilter({ query: 'cafe terrace' }));
  const state = store.getState();
  const isDimmed = (elementId: string) => getIsElementFilteredOut(state, { elementId });

  expect(Object.keys(getElementFilterData(state)).sort()).toEqual(['clone', 'listed']);
  expect(['column', 'listed', 'other'].filter(isDimmed)).toEqual(['other']);
});

it('goes on past an element whose content cannot be read', () => {
  const store = createBoardStore(
    { id: 'table', elementType: 'TABLE', location, content: { tableContent: 7 } },
    { id: 'note', location, content: { textContent: 'cafe' } },
  );
  store.dispatch(setElementFilter({ query: 'cafe' }));
  expect(Object.keys(getElementFilterData(store.getState()))).toEqual(['note']);
});

it('dims nothing for a filter that only names elements', () => {
  const store = createStore();
  store.dispatch(setElementFilter({ query: 'cafe' }));
  store.dispatch(setElementFilter({ ids: ['other', 'elsewhere'] }));

  expect(Object.values(getElementFilterData(store.getState()))).toMatchObject([
    { elementId: 'other', pass: false, focus: true },
  ]);
  expect(getIsElementFilteredOut(store.getState(), { elementId: 'listed' })).toBe(false);
});

it('holds the inbox open, against "Close" too', () => {
  const { dispatch, getState } = createStore();
  dispatch(fetchedAsyncResource('boards', ['board']));
  const isOpen = () => getIsInboxOpen(getState());

  expect(isOpen()).toBe(false);
  dispatch(setElementFilter({ query: 'cafe' }));
  expect(isOpen()).toBe(true);
  dispatch(closeInbox('board'));
  expect(isOpen()).toBe(true);
  dispatch(clearElementFilter());
  expect(isOpen()).toBe(false);
});

const LINK = '?p=1&filter_ids=a&filter_query=q';
const SEARCH = `${LINK}&filter_context=search`;

it.each<[string, string, Action, string?, string?]>([
  ['a deselection', LINK, deselectElements({ ids: ['a'] }), '?p=1&filter_query=q'],
  ['a deselection during a search', SEARCH, deselectElements({ ids: ['a'] })],
  ["the filter's own deselection", LINK, deselectElements({ ids: ['b'], transactionId: -1 })],
  ['closing a popup', SEARCH, { type: 'POPUP_CLOSE' }, LINK],
  ['a drag on the canvas', SEARCH, dragStart({ ids: ['other'] }), '?p=1'],
  ['a drag out of a list', SEARCH, dragStart({ ids: ['other', 'listed'] })],
  ['a drop', SEARCH, dragEnd(), '?p=1'],
  ['writing in a note', SEARCH, startEditingElement({ id: 'a' }), '?p=1'],
  ['writing in an open document', SEARCH, startEditingElement({ id: 'a', editorKey: DOCUMENT_MODAL_EDITOR_KEY })],
  ['an action from the service', SEARCH, { ...dragEnd(), remote: true } as Action],
  ['the deselection on the way to it', LINK, deselectElements({ ids: ['a'] }), undefined, 'home'],
])('the address of a board after %s', (_name, search, action, expected, currentBoardId = 'board') => {
  const board = createStore();
  board.dispatch(currentBoardIdSet({ boardId: currentBoardId }));
  board.dispatch(locationChanged({ pathname: '/board', search, hash: '', query: parseQuery(search), action: 'POP' }));
  const passed: AppAction[] = [];
  const collect: AppMiddleware = () => () => (each) => passed.push(each);

  createAppStore([createThunkMiddleware(), filterStateRoutingMiddleware, collect], board.getState()).dispatch(action);
  expect(passed).toEqual(expected ? [replace(`/board${expected}`, { isCorrection: true }), action] : [action]);
});
