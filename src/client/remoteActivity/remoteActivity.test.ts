import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { deselectAll } from '#common/elements/selectionActions.ts';
import { buildElement, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { userDisconnect } from '#common/users/userActions.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { finishCurrentEditing, startEditingElement } from '../element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId, getEditTakerId, getTakenId } from '../element/editing/currentlyEditingSelector.ts';
import { getElementContainerState } from '../element/elementContainerSelector.ts';
import { selectFocused } from '../element/elementFilter/ElementFilterFocusedManager.tsx';
import { requestElements } from '../element/elementRequests.ts';
import { handleRangeSelectElement, handleSingleSelectElement } from '../element/selection/elementSelectionActions.ts';
import { getSelectedElementIds } from '../element/selection/selectedElementsSelector.ts';
import {
  changeSelectionTo,
  deselectElements,
  forceRemoteDeselect,
  offerElement,
  selectAllElements,
  selectElements,
} from '../element/selection/selectionActions.ts';
import { createAppStore } from '../store/createAppStore.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { stateAfter } from '../testing/stateAfter.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { userActivityClear, userActivityLoad } from '../user/userActions.ts';
import { fetchedAsyncResource } from '../utils/services/http/asyncResource/asyncResourceActions.ts';
import { channelsUpdated, socketDisconnect } from '../utils/socket/socketActions.ts';
import { departedElementsMiddleware } from './departedElementsMiddleware.ts';
import { reclaimSelection } from './remoteActivityActions.ts';
import { remoteActivityMiddleware } from './remoteActivityMiddleware.ts';
import { getRemoteHolderId } from './remoteSelectedElementsSelector.ts';
import { trashedDropMiddleware } from './trashedDropMiddleware.ts';

vi.mock('../element/elementRequests.ts');

const by = (_id: string, action: Action) => ({ timestamp: Date.now(), ...action, user: { _id }, remote: true });
const select = (...ids: string[]) => selectElements({ ids });
const update = (...ids: string[]) => ({ type: 'ELEMENT_UPDATE', updates: ids.map((id) => ({ id, changes: {} })) });
const place = (x: number) => ({ parentId: 'board', section: 'CANVAS' as const, position: { x, y: 0, score: 0 } });
const move = (id: string, x: number) => ({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id, location: place(x) }] });
const moveTo = (id: string, location: ElementLocation) => ({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id, location }] });
const selectRange: AppThunk = (dispatch) => {
  dispatch(loadTestElements(...['a', 'b', 'c'].map((id, score) => ({ id, location: inList('board', score) }))));
  dispatch(handleSingleSelectElement('a'));
  dispatch(handleRangeSelectElement('c'));
};
const silently = (action: Action) => ({ ...action, silent: true });
const remove = (id: string) => ({ type: 'ELEMENT_DELETE', id });
const fresh = { fetchedTime: Date.now(), expiry: Date.now() + 60_000 };

const createStore = (...actions: Action[]) =>
  createAppStore(
    [createThunkMiddleware(), remoteActivityMiddleware, trashedDropMiddleware, departedElementsMiddleware],
    stateAfter(
      setCurrentUser({ _id: 'ada', clientId: '00000a' }),
      loadTestElements(
        { id: 'board', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.OWNER } },
        { id: 'a', location: onCanvas('board') },
        { id: 'b', location: onCanvas('board') },
        { id: 'placeholder', elementType: 'SKELETON' },
      ),
      ...actions,
    ),
  );

describe('who holds what, after Bob has selected two notes', () => {
  const navigation = userNavigate({ userId: 'bob', newBoardId: 'other', previousBoardId: null, persist: true });
  const activity = { bob: { _id: 'bob', selectedElementIds: 'b' }, cy: { _id: 'cy', selectedElementIds: 'b,c' } };

  it.each<[string, Action[], (string | undefined)[]]>([
    ['he lets one go', [by('bob', deselectElements({ ids: ['a'] }))], [undefined, 'bob']],
    [
      'Cy takes one, and he lets it go',
      [by('cy', select('a')), by('bob', deselectElements({ ids: ['a'] }))],
      ['cy', 'bob'],
    ],
    ['another window of this user takes one', [by('ada', select('a'))], [undefined, 'bob']],
    ['he lets all go', [by('cy', select('b')), by('bob', deselectAll({ userId: 'bob' }))], [undefined, 'cy']],
    ['he leaves the board', [by('bob', navigation)], [undefined, undefined]],
    ['another window of his leaves it', [by('bob', { ...navigation, ids: ['b'] } as Action)], ['bob', undefined]],
    [
      'another window of his lets all go',
      [by('bob', { ...deselectAll({ userId: 'bob' }), ids: ['a'] } as Action)],
      [undefined, 'bob'],
    ],
    ['this user has been offline for long', [socketDisconnect()], [undefined, undefined]],
    ['he goes offline', [by('bob', userDisconnect('bob'))], [undefined, undefined]],
    [
      'this user clears his activity',
      [{ ...userActivityClear('bob'), user: { _id: 'ada' } } as Action],
      [undefined, undefined],
    ],
    [
      'this user forces one away',
      [forceRemoteDeselect('bob', ['a']), forceRemoteDeselect('cy', ['b'])],
      [undefined, 'bob'],
    ],
    ['activity is loaded', [userActivityLoad(activity)], [undefined, 'cy']],
    ['he is reported gone', [userActivityLoad({}, ['bob'])], [undefined, undefined]],
  ])('%s', (_name, actions, holders) => {
    const state = createStore(by('bob', select('a', 'b')), ...actions).getState();
    expect(['a', 'b'].map((id) => getRemoteHolderId(state, id))).toEqual(holders);
  });
});

describe('taking elements', () => {
  it.each([select('a'), forceRemoteDeselect('ada', ['a'])])(
    'gives up the edited element on a remote $type',
    (action) => {
      const { dispatch, getState } = createStore(select('a', 'b'), startEditingElement({ id: 'a' }));
      dispatch(by('bob', createBatchAction({ actions: [action] })));

      expect(getSelectedElementIds(getState()).toArray()).toEqual(['b']);
      expect(getCurrentlyEditingId(getState())).toBeFalsy();
    },
  );

  it.each<[string, Action[], string | undefined]>([
    ['clicks it at the same moment, and says who', [select('a')], 'bob'],
    ['takes it over', [forceRemoteDeselect('ada', ['a']), select('a')], undefined],
  ])('lets go of a note that is only selected when somebody %s', (_name, actions, takerId) => {
    const { dispatch, getState } = createStore(select('a'));
    for (const action of actions) dispatch(by('bob', action));
    expect([getSelectedElementIds(getState()).size, getEditTakerId(getState(), 'a')]).toEqual([0, takerId]);
  });

  it('tells nobody that a drawing has been taken over whose editor is closed', () => {
    const { dispatch, getState } = createStore(select('a'));
    dispatch(offerElement('a'));
    dispatch(by('bob', select('a')));
    expect([getSelectedElementIds(getState()).size, getEditTakerId(getState(), 'a')]).toEqual([0, undefined]);
  });

  it('tells nobody who may only look that a note has been taken over', () => {
    const board = { id: 'board', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.READ_ONLY } } as const;
    const { dispatch, getState } = createStore(loadTestElements(board), select('a'));
    dispatch(by('bob', select('a')));
    expect(getEditTakerId(getState(), 'a')).toBeUndefined();
  });

  it.each([
    ['another user', 'bob', 'a', 'a'],
    ['another window of this user', 'ada', 'a', 'a'],
    ['whoever takes the list of an edited to-do', 'bob', 'list', 'to-do'],
  ])('names %s on what was being edited, until the user turns to something else', (_name, takerId, id, editedId) => {
    const { dispatch, getState } = createStore(
      loadTestElements({ id: 'list', elementType: 'TASK_LIST' }, { id: 'to-do', location: inList('list') }),
      select(id),
      startEditingElement({ id: editedId }),
    );
    const getShownHolder = () => getElementContainerState(getState(), { elementId: id })?.remoteHolderId;
    dispatch(by(takerId, select(id)));
    dispatch(by(takerId, deselectElements({ ids: [id] })));
    expect([getCurrentlyEditingId(getState()), getShownHolder()]).toEqual([null, takerId]);

    dispatch(finishCurrentEditing());
    expect(getShownHolder()).toBeUndefined();
  });

  it.each<[string, Action, string[]]>([
    ['a note goes to another board', moveTo('a', { parentId: 'elsewhere', section: 'CANVAS' }), ['b', 'in-column']],
    ['a note is trashed', moveTo('a', { parentId: 'board-trash', section: 'TRASH' }), ['b', 'in-column']],
    ['a note is deleted', remove('a'), ['b', 'in-column']],
    [
      'a column becomes a board',
      { type: 'ELEMENT_SET_TYPE', id: 'column', elementType: 'BOARD' } as Action,
      ['a', 'b'],
    ],
    [
      'a column is folded',
      { type: 'ELEMENT_UPDATE', updates: [{ id: 'column', changes: { collapsed: true } }] } as Action,
      ['a', 'b'],
    ],
    ['a column is taken along', moveTo('column', { parentId: 'elsewhere', section: 'CANVAS' }), ['a', 'b']],
    [
      'a note turns out to be elsewhere',
      loadTestElements({ id: 'a', location: onCanvas('elsewhere') }),
      ['b', 'in-column'],
    ],
    ['a note changes its place', move('a', 5), ['a', 'b', 'in-column']],
    ['the board in view goes elsewhere', moveTo('board', onCanvas('elsewhere')), ['a', 'b', 'in-column']],
  ])('keeps in hand only what stays in sight when %s', (_name, action, kept) => {
    const { dispatch, getState } = createStore(
      loadTestElements(
        ...['board', 'elsewhere'].map((id) => ({ id, elementType: 'BOARD' as const, location: onCanvas('home') })),
        { id: 'column', elementType: 'COLUMN', location: onCanvas('board') },
        { id: 'in-column', location: inList('column') },
      ),
      fetchedAsyncResource('boards', ['board', 'home'], fresh),
      currentBoardIdSet({ boardId: 'board' }),
      select('a', 'b', 'in-column'),
    );
    dispatch(action.type === 'ELEMENTS_LOAD' ? action : by('bob', createBatchAction({ actions: [action] })));
    expect(getSelectedElementIds(getState()).toArray()).toEqual(kept);
  });

  it('knows that an edited note was taken away while this window heard nothing', () => {
    const { dispatch, getState } = createStore(startEditingElement({ id: 'a' }));
    dispatch(loadTestElements({ id: 'a', location: onCanvas('elsewhere') }));
    expect([getCurrentlyEditingId(getState()), getTakenId(getState())]).toEqual([null, 'a']);
  });

  it.each<[string, AppThunk]>([
    ['all that is on the board', selectAllElements()],
    ['what a marquee meets', changeSelectionTo(new Set(['a', 'b']))],
    ['what a search leads to', selectFocused(['a', 'b'])],
    ['a range in a list', selectRange],
  ])('leaves others what they have in hand when this user selects %s', (_name, action) => {
    const { dispatch, getState } = createStore(currentBoardIdSet({ boardId: 'board' }), by('bob', select('b')));
    dispatch(action);
    expect(getSelectedElementIds(getState()).toArray()).toContain('a');
    expect(getSelectedElementIds(getState()).toArray()).not.toContain('b');
  });

  it('leaves the title of the board in view alone when its tile is selected on another board', () => {
    const { dispatch, getState } = createStore(
      currentBoardIdSet({ boardId: 'board' }),
      startEditingElement({ id: 'board' }),
    );
    dispatch(by('bob', select('board')));
    expect(getCurrentlyEditingId(getState())).toBe('board');
  });

  it('keeps after a reconnection only what nobody has taken meanwhile, and goes on editing it', () => {
    const taken = userActivityLoad({ bob: { _id: 'bob', selectedElementIds: 'b' } });
    const { dispatch, getState } = createStore(select('a', 'b'), startEditingElement({ id: 'a' }), taken);
    dispatch(reclaimSelection());

    expect(getSelectedElementIds(getState()).toArray()).toEqual(['a']);
    expect(getCurrentlyEditingId(getState())).toBe('a');
  });

  it('knows after a reconnection who has taken what was being edited', () => {
    const taken = userActivityLoad({ bob: { _id: 'bob', selectedElementIds: 'a' } });
    const { dispatch, getState } = createStore(select('a'), startEditingElement({ id: 'a' }), taken);
    dispatch(reclaimSelection());
    expect([getCurrentlyEditingId(getState()), getEditTakerId(getState(), 'a')]).toEqual([null, 'bob']);
  });

  it('goes on writing in a thread after a reconnection, though somebody else is writing there, too', () => {
    const thread = loadTestElements({ id: 'a', elementType: 'COMMENT_THREAD' });
    const others = userActivityLoad({ bob: { _id: 'bob', selectedElementIds: 'a' } });
    const { dispatch, getState } = createStore(thread, select('a'), startEditingElement({ id: 'a' }), others);
    dispatch(reclaimSelection());
    expect(getCurrentlyEditingId(getState())).toBe('a');
  });

  it('tells the others after a long outage only of what was held before it', () => {
    const { dispatch, getState } = createStore(select('a', 'b'));
    const dispatched: Action[] = [];
    reclaimSelection(new Set(['b']))(dispatched.push.bind(dispatched) as never, getState, {} as never);
    for (const action of dispatched) if (typeof action === 'object') dispatch(action);
    expect(dispatched.at(-1)).toMatchObject({ type: 'ELEMENTS_SELECTED', ids: ['b'], isRepeated: true });
    expect(getSelectedElementIds(getState()).toArray()).toEqual(['a', 'b']);
  });

  it('goes on editing a to-do when its list is reclaimed', () => {
    const { dispatch, getState } = createStore(select('a'), startEditingElement({ id: 'to-do' }));
    dispatch(reclaimSelection());

    expect(getCurrentlyEditingId(getState())).toBe('to-do');
  });

  it.each([
    [Date.now(), true],
    [1, false],
  ])('with a holder last active at %i, an element is guarded: %s', (timestamp, isRemotelyActive) => {
    const state = createStore({ ...by('bob', select('a')), timestamp } as Action).getState();
    expect(getElementContainerState(state, { elementId: 'a' })).toMatchObject({
      isRemotelySelected: true,
      isRemotelyActive,
    });
  });
});

describe('elements that a remote change takes for granted', () => {
  let served: Record<string, object> = {};
  const getRequests = () => vi.mocked(requestElements).mock.calls.map(([, { elementIds }]) => elementIds);

  beforeEach(() => {
    vi.mocked(requestElements).mockReset();
    vi.mocked(requestElements).mockImplementation(() => async () => {
      return { elements: served, comments: {}, errors: {}, canvasOrder: {}, removedIds: [] } as never;
    });
  });

  const creation = { type: 'ELEMENT_CREATE', id: 'new', elementType: 'CARD', location: place(0) };

  it.each<[string, Action, Action, string[][]]>([
    [
      'missing ones and placeholders',
      fetchedAsyncResource('boards', ['board'], fresh),
      update('x', 'a', 'placeholder'),
      [['x', 'placeholder']],
    ],
    [
      'those of an expired board',
      fetchedAsyncResource('boards', ['board'], { fetchedTime: 1, expiry: 2 }),
      update('a'),
      [['a']],
    ],
    ['none that was just fetched', fetchedAsyncResource('elements', ['a'], fresh), update('a'), []],
    [
      'those that come from a board where they may have changed unheard',
      fetchedAsyncResource('elements', ['a'], fresh),
      move('a', 1),
      [['a']],
    ],
    [
      'none that moves on a board of which all is heard',
      createBatchAction({
        actions: [fetchedAsyncResource('boards', ['board'], fresh), channelsUpdated({ joined: ['board'], left: [] })],
      }),
      move('a', 1),
      [],
    ],
    [
      'those of a batch at once, but for what it creates',
      { type: 'NONE' },
      createBatchAction({ actions: [creation, update('new', 'x'), move('y', 1)] }),
      [['x', 'y']],
    ],
  ])('fetches %s', (_name, before, action, requests) => {
    createStore(before).dispatch(by('bob', action));
    expect(getRequests()).toEqual(requests);
  });

  it('ends at the last place when a missing element is moved again while it is being fetched', async () => {
    const { dispatch, getState } = createStore();
    for (const x of [1, 2]) {
      served = { x: buildElement({ id: 'x', location: place(x) }) };
      dispatch(by('bob', move('x', x)));
    }
    await vi.waitFor(() => expect(getLocation(getState().get('elements').get('x'))).toEqual(place(2)));
  });
});

it.each<[string, Action[], string | undefined]>([
  ['', [], 'a'],
  [', also while the note is selected', [select('a')], 'a'],
  [', also when the column has pushed a neighbour away', [silently(moveTo('b', onCanvas('board')))], 'a'],
  [', but not once another note is selected', [select('b')], undefined],
])('tells whoever has just dropped a note into a column that somebody has deleted it%s', (_case, before, expected) => {
  const column = loadTestElements({ id: 'column', elementType: 'COLUMN', location: onCanvas('board') });
  const store = createStore(column);
  for (const action of [moveTo('a', inList('column', 0)), ...before]) store.dispatch(action);
  store.dispatch(by('bob', moveTo('column', { parentId: 'board-trash', section: 'TRASH' })));
  expect([getTakenId(store.getState()), getEditTakerId(store.getState(), 'a')]).toEqual([expected, expected && 'bob']);
});
