import { createMemoryHistory } from 'history';
import { describe, expect, it } from 'vitest';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { ELEMENT_EDIT_COMPLETE, ELEMENTS_DESELECT_ALL } from '#common/elements/selectionConstants.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { openPopup } from '../components/popupPanel/popupActions.ts';
import { PopupId } from '../components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '../components/popupPanel/popupOpenSelector.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { startEditingElement } from '../element/editing/currentlyEditingActions.ts';
import { selectElements } from '../element/selection/selectionActions.ts';
import { createAppStore } from '../store/createAppStore.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { boardNavigationMiddleware } from './boardNavigationMiddleware.ts';
import { bindHistoryToStore, createHistoryMiddleware } from './historyBinding.ts';
import { getLocationUrl } from './locationUtils.ts';
import {
  clearUrlFilterParams,
  navigateToBoard,
  navigateToElement,
  navigateToRootWorkspace,
  returnToCurrentBoard,
  returnToRoot,
} from './navigationActions.ts';
import { locationChanged, navigateBack, navigateForward, push, replace } from './routingActions.ts';
import { LOCATION_CHANGE } from './routingConstants.ts';
import { getLocation } from './routingSelector.ts';

const signIn = () => setCurrentUser({ _id: 'ada', rootBoardId: 'home' });

function openAt(...initialEntries: string[]) {
  const history = createMemoryHistory({ initialEntries });
  const gate = { isClosed: false };
  const seen: AppAction[] = [];
  const gateMiddleware: AppMiddleware = () => (next) => (action) => {
    seen.push(action);
    return gate.isClosed && action.type === LOCATION_CHANGE ? undefined : next(action);
  };
  const store = createAppStore([
    createThunkMiddleware({}),
    createHistoryMiddleware(history),
    boardNavigationMiddleware,
    gateMiddleware,
  ]);
  bindHistoryToStore(history, store, () => history.index);
  seen.length = 0;

  function getStoreLocation() {
    const location = getLocation(store.getState());
    if (!location) throw new Error('The store has no location');
    return location;
  }
  function expectAt(url: string, index: number) {
    expect([getLocationUrl(getStoreLocation()), getLocationUrl(history.location), history.index]).toEqual([
      url,
      url,
      index,
    ]);
  }
  const ofType = (type: string) => seen.filter((action) => action.type === type);
  return { dispatch: store.dispatch, getState: store.getState, gate, ofType, getStoreLocation, expectAt };
}

describe('the history and the store', () => {
  it('move together', () => {
    const { dispatch, expectAt, getStoreLocation } = openAt('/a');
    expectAt('/a', 0);
    dispatch(push('/b?p=link'));
    dispatch(navigateBack());
    expectAt('/a', 0);
    dispatch(navigateForward());
    expect(getStoreLocation()).toMatchObject({ pathname: '/b', query: { p: 'link' }, action: 'POP' });
  });

  it.each([
    ['push', push('/c')],
    ['replace', replace('/c')],
    ['step back', navigateBack()],
  ])('stay put after a refused %s, which is offered only once', (_name, request) => {
    const { dispatch, gate, ofType, expectAt } = openAt('/a', '/b');
    gate.isClosed = true;
    dispatch(request);
    expectAt('/b', 1);
    expect(ofType(LOCATION_CHANGE)).toHaveLength(1);

    gate.isClosed = false;
    dispatch(navigateBack());
    expectAt('/a', 0);
  });

  it('follow an undone navigation without making a new one of it', () => {
    const { dispatch, ofType, getStoreLocation, expectAt } = openAt('/a');
    const before = getStoreLocation();
    dispatch(push('/b'));
    dispatch({ ...locationChanged(before), isUndo: true });
    expectAt('/a', 2);
    expect(ofType(LOCATION_CHANGE)).toHaveLength(2);
  });

  it('keep the page at log-out, when the state is built anew', () => {
    const { dispatch, expectAt } = openAt('/a');
    dispatch(push('/b'));
    dispatch({ type: LOGOUT, force: true });
    expectAt('/b', 1);
  });
});

describe('navigation from a board', () => {
  const start = '/a/plan?filter_ids=e1&p=link';

  it.each([
    ['to another board leaves the query behind', navigateToBoard({ boardId: 'b' }), '/b', 1],
    ['to the same board changes nothing', navigateToBoard({ boardId: 'a' }), start, 0],
    [
      'corrects the address in place',
      navigateToBoard({ boardId: 'a', slug: 'new', permissionId: null }),
      '/a/new?filter_ids=e1',
      0,
    ],
    ['to an element keeps the link', navigateToElement({ elementId: 'e1' }), '/element/e1?p=link', 1],
    ['leads home', navigateToRootWorkspace(true), '/home', 0],
    ['clears only the filter', clearUrlFilterParams(), '/a/plan?p=link', 0],
  ])('%s', (_name, navigation, url, index) => {
    const { dispatch, expectAt } = openAt(start);
    dispatch(signIn());
    dispatch(currentBoardIdSet({ boardId: 'a' }));
    dispatch(navigation);
    expectAt(url, index);
  });

  it.each([
    ['that was opened from a link, which it keeps', '/element/e1?p=link', [], '/a?p=link', 0],
    ['to the board behind it', '/home', ['/a/plan?p=link', '/element/e1'], '/a/plan?p=link', 1],
    ['past its other pages', '/a', ['/account', '/account/settings'], '/a', 0],
    ['though another board lies behind', '/b', ['/element/e1'], '/a', 1],
  ])('comes back from a modal %s, so that a step back does not open it again', (_name, first, others, url, index) => {
    const { dispatch, expectAt } = openAt(first);
    dispatch(currentBoardIdSet({ boardId: 'a' }));
    for (const each of others) dispatch(push(each));
    dispatch(returnToCurrentBoard());
    expectAt(url, index);
  });
});

it('leaves a board that a guest was refused together with its sign-in form', () => {
  const { dispatch, getState, expectAt } = openAt('/login');
  dispatch(currentBoardIdSet({ boardId: 'private' }));
  dispatch(returnToRoot());
  expectAt('/', 0);
  expect(getCurrentBoardId(getState())).toBeNull();
});

describe('a change of board', () => {
  it('closes popups, and a new name in the address does not', () => {
    const { dispatch, getState } = openAt('/a/plan');
    const isOpen = () => popupOpenSelector(PopupId.EXPORT_BOARD)(getState());
    dispatch(openPopup(PopupId.EXPORT_BOARD));
    dispatch(navigateToBoard({ boardId: 'a', slug: 'better-plan' }));
    expect(isOpen()).toBe(true);
    dispatch(navigateToBoard({ boardId: 'b' }));
    expect(isOpen()).toBe(false);
  });

  it('drops the selection unless that very navigation keeps it', () => {
    const { dispatch, ofType } = openAt('/a');
    dispatch(currentBoardIdSet({ boardId: 'a' }));
    dispatch(selectElements({ ids: ['note'] }));
    dispatch(navigateToBoard({ boardId: 'b', keepSelection: true }));
    dispatch(currentBoardIdSet({ boardId: 'b' }));
    expect(ofType(ELEMENTS_DESELECT_ALL)).toHaveLength(0);

    dispatch(navigateToBoard({ boardId: 'c' }));
    dispatch(currentBoardIdSet({ boardId: 'c' }));
    dispatch(selectElements({ ids: ['note'] }));
    dispatch(navigateBack());
    dispatch(currentBoardIdSet({ boardId: 'b' }));
    expect(ofType(ELEMENTS_DESELECT_ALL)).toHaveLength(2);
  });

  it.each([true, false])('ends the editing, with the selection kept: %s', (keepSelection) => {
    const { dispatch, ofType } = openAt('/a');
    dispatch(currentBoardIdSet({ boardId: 'a' }));
    dispatch(startEditingElement({ id: 'note' }));
    dispatch(navigateToBoard({ boardId: 'b', keepSelection }));
    dispatch(currentBoardIdSet({ boardId: 'b' }));
    expect(ofType(ELEMENT_EDIT_COMPLETE)).toMatchObject([{ id: 'note' }]);
  });

  it('is announced once, as soon as the user is known', () => {
    const { dispatch, ofType } = openAt('/a');
    dispatch(currentBoardIdSet({ boardId: 'a' }));
    dispatch(signIn());
    dispatch(signIn());
    dispatch(currentBoardIdSet({ boardId: 'b' }));
    dispatch(currentBoardIdSet({ boardId: 'b' }));
    expect(ofType(USER_NAVIGATE)).toMatchObject([
      { userId: 'ada', newBoardId: 'a', previousBoardId: null, persist: true },
      { userId: 'ada', newBoardId: 'b', previousBoardId: 'a', persist: true },
    ]);
  });
});
