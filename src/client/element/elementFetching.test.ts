import { noop, range } from 'es-toolkit';
import { UnsecuredJWT } from 'jose';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { BOARDS_ROUTE } from '#common/api/elementsApi.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { ELEMENT_DELETE, ELEMENT_FORCE_LOAD, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { describeTableEdit } from '#common/table/tableExcerpt.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { logger } from '../logger/logger.ts';
import { createAppStore } from '../store/createAppStore.ts';
import { createFailedActionsMiddleware } from '../store/failedActionsMiddleware.ts';
import { forceElementLoadMiddleware, loadCurrentBoardAnew } from '../store/forceElementLoadMiddleware.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { associatePermissionIdToBoard } from '../utils/permissions/permissionsActions.ts';
import { getAsyncResourceEntityState } from '../utils/services/http/asyncResource/asyncResourceSelector.ts';
import { http } from '../utils/services/http/http.ts';
import { saveCheckMiddleware } from '../utils/socket/saveCheck.ts';
import { type SaveCheckAction, saveCheckPassed, socketConnect } from '../utils/socket/socketActions.ts';
import { SOCKET_SAVE_CHECK } from '../utils/socket/socketConstants.ts';
import { createNewElement, deleteElement } from './actions/elementCreateActions.ts';
import { updateElement } from './actions/elementUpdateActions.ts';
import { getBoardResource } from './board/boardSelector.ts';
import { fetchBoard, refreshBoard } from './board/boardService.ts';
import { fetchElements, fetchElementsForceSkeletons } from './elementService.ts';
import { bringInElements } from './elementWhereabouts.ts';
import { remoteWritesMiddleware } from './remoteWrites.ts';
import { getElements } from './selectors/elementSelector.ts';

vi.mock('../utils/services/http/http.ts');

const service = vi.mocked(http);

const answer = (data: unknown, time?: number) =>
  ({ data, headers: { 'quorvine-com-data-fetched-time': time } }) as never;

const served = (...elements: Partial<QVElement>[]) => ({
  elements: Object.fromEntries(elements.map(buildElement).map((element) => [element.id, element])),
});

const sentQueries = () => service.mock.calls.map(([{ params }]) => params ?? {});

function setUp(...held: Partial<QVElement>[]) {
  const sent: AppAction[] = [];
  const send: AppMiddleware = () => (next) => (action) => {
    sent.push(action);
    return next(action);
  };
  const { dispatch, getState } = createAppStore([
    createThunkMiddleware({} as never),
    saveCheckMiddleware,
    remoteWritesMiddleware,
    send,
    forceElementLoadMiddleware,
    createFailedActionsMiddleware(loadCurrentBoardAnew),
  ]);
  dispatch(loadTestElements(...held));
  return { dispatch, getState, sent, heldIds: () => [...getElements(getState()).keys()].sort() };
}

const board = { id: 'board', elementType: ElementType.BOARD_TYPE, location: onCanvas('home') };
const manyIds = range(450).map(String);

beforeEach(() => {
  service.mockReset().mockResolvedValue(answer(null));
  vi.spyOn(logger, 'error').mockReturnValue();
});

it('asks in batches and fails only the ids that the service names', async () => {
  const { dispatch, getState, heldIds } = setUp();
  service.mockResolvedValueOnce(answer(served({ id: '0' })));
  service.mockResolvedValueOnce(answer({ ...served({ id: '200' }), errors: { 201: { code: 'GENERIC_ERROR' } } }));
  await dispatch(fetchElements({ elementIds: manyIds }));

  expect(sentQueries().map(({ ids }) => String(ids).split(',').length)).toEqual([200, 200, 50]);
  expect(heldIds()).toEqual(['0', '200']);
  expect(['200', '201'].map((id) => getAsyncResourceEntityState(getState(), 'elements', id)?.status)).toEqual([
    'FETCHED',
    'ERRORED',
  ]);
});

it('loads nothing when one batch fails', async () => {
  const { dispatch, heldIds } = setUp();
  service.mockResolvedValueOnce(answer(served({ id: '0' }))).mockRejectedValueOnce(new Error('Refused'));
  await expect(dispatch(fetchElements({ elementIds: manyIds }))).rejects.toThrow('Refused');
  expect(heldIds()).toEqual([]);
});

it('asks again for a placeholder, but not for a real record', async () => {
  const { dispatch } = setUp();
  service.mockResolvedValueOnce(
    answer(served({ id: 'real' }, { id: 'hidden', elementType: ElementType.SKELETON_ELEMENT_TYPE })),
  );
  for (const elementIds of [['real', 'hidden'], ['real'], ['hidden']])
    await dispatch(fetchElementsForceSkeletons({ elementIds }));
  expect(sentQueries().map(({ ids }) => ids)).toEqual(['real,hidden', 'hidden']);
});

it('does not undo what happened while the answer was under way', async () => {
  const note = { id: 'note', content: { title: 'old', color: 'old' } };
  const { dispatch, getState, heldIds } = setUp(note, { id: 'deleted' });
  service.mockResolvedValue(answer(served({ ...note, content: { title: 'old', color: 'theirs' } }, { id: 'deleted' })));

  const request = dispatch(fetchBoard({ boardId: 'board' }));
  dispatch(updateElement({ id: 'note', changes: { title: 'mine' } }));
  dispatch({ type: ELEMENT_DELETE, id: 'deleted' });
  await request;

  expect(heldIds()).toEqual(['note']);
  expect(getContent(getElements(getState()).get('note'))).toEqual({ title: 'mine', color: 'theirs' });
});

it('keeps what is done to a home board, which lies nowhere, while the answer is under way', async () => {
  const home = {
    id: 'home',
    elementType: ElementType.BOARD_TYPE,
    location: undefined,
    meta: { rootBoardType: 'WORKSPACE' as const },
    content: { title: 'Home' },
  };
  const { dispatch, getState } = setUp(home);
  service.mockResolvedValue(answer(served(home)));

  const request = dispatch(fetchBoard({ boardId: 'home' }));
  const canvasOrigin = { x: -10, y: -2 };
  dispatch(updateElement({ id: 'home', changes: { canvasOrigin } }));
  await request;
  expect(getContent(getElements(getState()).get('home'))).toEqual({ title: 'Home', canvasOrigin });
});

it.each([
  ['first', [0, 1]],
  ['last', [1, 0]],
])(
  'believes the newer of two answers when the older one, with an edit that was undone since, comes %s',
  async (_, order) => {
    const note = (title: string) => ({ id: 'note', content: { title, color: 'red' } });
    const { dispatch, getState } = setUp(note('old'));
    const [older, newer] = [Promise.withResolvers<never>(), Promise.withResolvers<never>()];
    service.mockReturnValueOnce(older.promise).mockReturnValueOnce(newer.promise);
    const fetch = () => dispatch(fetchBoard({ boardId: 'board', force: true }));

    dispatch(updateElement({ id: 'note', changes: { title: 'new' } }));
    const requests = [fetch()];
    dispatch(updateElement({ id: 'note', changes: { title: 'old' } }));
    requests.push(fetch());
    const answers = [
      () => older.resolve(answer(served(note('new')), 100)),
      () => newer.resolve(answer(served(note('old')), 200)),
    ];
    for (const index of order) {
      answers[index]();
      await requests[index];
    }
    expect(getContent(getElements(getState()).get('note'))).toMatchObject({ title: 'old' });
  },
);

it('shows a note that somebody takes out of the trash while the answer with its trashing is under way', async () => {
  const note = { id: 'note', location: onCanvas('board', 4), content: { title: 'old', color: 'old' } };
  const { dispatch, getState } = setUp(note);
  const trashed = {
    ...note,
    location: buildTrashLocation({ currentBoardId: 'board', addedDate: 1 }),
    content: { title: 'new' },
  };
  service.mockResolvedValue(answer(served(trashed)));

  const request = dispatch(fetchBoard({ boardId: 'board' }));
  dispatch({ ...updateElement({ id: 'note', changes: { color: 'old' } }), remote: true });
  dispatch({ type: ELEMENT_MOVE_MULTI, moves: [{ id: 'note', location: note.location }], remote: true });
  await request;

  const shown = getElements(getState()).get('note');
  expect(getLocation(shown)).toEqual(note.location);
  expect(getContent(shown)).toEqual({ title: 'new', color: 'old' });
});

it.each([true, undefined])(
  'shows all cells of a table into which somebody writes while an answer with another new cell is under way (remote: %s)',
  async (remote) => {
    const table = (...values: string[]) => ({ data: [values.map((value) => ({ value }))], colWidthsGU: [12, 12] });
    const budget = (...values: string[]) => ({
      id: 'budget',
      elementType: ElementType.TABLE_TYPE,
      content: { tableContent: table(...values) },
    });
    const { dispatch, getState } = setUp(budget('40', '120'));
    service.mockResolvedValue(answer(served(budget('45', '120'))));

    const request = dispatch(fetchBoard({ boardId: 'board' }));
    const edit = describeTableEdit(table('40', '120'), table('40', '130'));
    dispatch({ ...updateElement({ id: 'budget', changes: {}, ...edit }), remote });
    await request;

    const { data } = readTable(getElements(getState()).get('budget'));
    expect(data[0].map(({ value }) => value)).toEqual(['45', '130']);
  },
);

it('shows a table as wide as its columns when the answer brings one, and another was added meanwhile', async () => {
  const table = (...col: string[]) => ({
    id: 'table',
    elementType: ElementType.TABLE_TYPE,
    content: {
      tableContent: {
        data: [col.map((value) => ({ value }))],
        colWidthsGU: col.map(() => 9),
        lineIds: { row: ['0'], col },
      },
      width: 9 * col.length,
    },
  });
  const { dispatch, getState } = setUp(table('0'));
  service.mockResolvedValue(answer(served(table('0', 'theirs'))));
  const request = dispatch(fetchElements({ elementIds: ['table'], force: true }));
  dispatch(updateElement({ id: 'table', changes: table('0', 'mine').content }));
  await request;
  expect(getContent(getElements(getState()).get('table'))).toMatchObject({
    tableContent: { colWidthsGU: [9, 9, 9] },
    width: 27,
  });
});

it('keeps what was edited before the request, but has not been answered yet', async () => {
  const note = { id: 'note', content: { title: 'old', color: 'old' } };
  const { dispatch, getState, sent } = setUp(note);
  service.mockResolvedValue(answer(served({ ...note, content: { title: 'old', color: 'theirs' } })));
  const readNote = async () => {
    await dispatch(fetchBoard({ boardId: 'board', force: true }));
    return getContent(getElements(getState()).get('note'));
  };

  function passLastCheck() {
    const check = sent.findLast((action) => isAction<SaveCheckAction>(action, SOCKET_SAVE_CHECK));
    dispatch(saveCheckPassed(check?.checkId ?? ''));
  }

  dispatch(updateElement({ id: 'note', changes: { title: 'mine' } }));
  expect(await readNote()).toEqual({ title: 'mine', color: 'theirs' });

  // The shell had not heard of the second edit when it answered.
  dispatch(updateElement({ id: 'note', changes: { title: 'mine too' } }));
  passLastCheck();
  expect(await readNote()).toEqual({ title: 'mine too', color: 'theirs' });

  passLastCheck();
  expect(await readNote()).toEqual({ title: 'old', color: 'theirs' });
});

it.each([
  ['element', fetchElements({ elementIds: ['note'] })],
  ['board', fetchBoard({ boardId: 'board' })],
])("keeps a late %s answer out of the next user's store", async (_kind, thunk) => {
  const { dispatch, heldIds } = setUp();
  service.mockResolvedValue(answer(served({ id: 'note' })));
  const request = dispatch(thunk);
  dispatch({ type: LOGOUT, force: true });
  await request;
  expect(heldIds()).toEqual([]);
});

it('reads everything again for a user who was signed out with an edit unanswered', async () => {
  const { dispatch, heldIds } = setUp({ id: 'note' });
  dispatch(updateElement({ id: 'note', changes: { title: 'mine' } }));
  dispatch({ type: LOGOUT, force: true });
  service.mockResolvedValue(answer(served({ id: 'note' })));
  await dispatch(fetchBoard({ boardId: 'board' }));
  expect(heldIds()).toEqual(['note']);
});

it('refreshes from the last answer that left no gap, and drops what has left the board', async () => {
  const { dispatch, heldIds } = setUp();
  dispatch(currentBoardIdSet({ boardId: 'board' }));
  service.mockResolvedValueOnce(answer(served(board, { id: 'kept' }, { id: 'gone' }), 1000));
  service.mockResolvedValueOnce(answer({ removedIds: ['gone'] }, 2000));
  service.mockResolvedValueOnce(answer(null, 9000));

  await Promise.all([dispatch(fetchBoard({ boardId: 'board' })), dispatch(refreshBoard({ boardId: 'board' }))]);
  await dispatch(refreshBoard({ boardId: 'board', afterTimestamp: 8000 }));
  await dispatch(refreshBoard({ boardId: 'board' }));

  expect(sentQueries().map(({ afterTimestamp }) => afterTimestamp)).toEqual([undefined, 1000, 8000, 2000]);
  expect(heldIds()).toEqual(['board', 'kept']);
});

it('keeps what a redo has just brought back, although the service still holds it for deleted', async () => {
  initialiseElementTypes();
  const note = { id: 'note', location: onCanvas('board') };
  const { dispatch, heldIds } = setUp(board, note);
  dispatch(deleteElement({ id: 'note' }));
  dispatch(createNewElement({ ...note, elementType: ElementType.CARD_TYPE }));
  service.mockResolvedValue(answer({ removedIds: ['note'] }));
  await dispatch(fetchBoard({ boardId: 'board' }));
  expect(heldIds()).toEqual(['board', 'note']);
});

it('frees the end of a line whose element somebody has trashed while this window was offline', async () => {
  const at = (x: number) => ({ location: onCanvas('board', x, 0) });
  const ends = { start: { elementId: 'kept' }, end: { elementId: 'trashed' } };
  const { dispatch, getState } = setUp(
    { ...board, acl: { ada: 31 } },
    { id: 'kept', ...at(0) },
    { id: 'trashed', ...at(50) },
    { id: 'line', elementType: ElementType.LINE_TYPE, ...at(0), content: ends },
  );
  dispatch(setCurrentUser({ _id: 'ada' }));
  const location = { parentId: 'board-trash', section: 'TRASH' } as const;
  service.mockResolvedValue(answer({ ...served({ id: 'trashed', location }), removedIds: [] }));

  await dispatch(fetchBoard({ boardId: 'board' }));

  const { start, end } = getContent(getElements(getState()).get('line')) ?? {};
  expect([start, end]).toEqual([ends.start, { x: expect.any(Number), y: expect.any(Number), snapped: false }]);
});

it('reads a board whole, with the boards on it, when it has so far been fetched only out of view', async () => {
  const { dispatch } = setUp();
  service.mockResolvedValue(answer(served(board), 1000));
  await dispatch(fetchBoard({ boardId: 'board' }));
  dispatch(currentBoardIdSet({ boardId: 'board' }));
  await dispatch(refreshBoard({ boardId: 'board' }));

  expect(sentQueries()[1]).toMatchObject({ afterTimestamp: undefined, loadNextBoards: true });
});

it('lets refreshes share a request until it has left', async () => {
  const { dispatch } = setUp();
  service.mockResolvedValue(answer(served(board), 1000));
  const together = [{}, { loadAncestors: true }].map((query) => dispatch(refreshBoard({ boardId: 'board', ...query })));
  await Promise.resolve();
  await Promise.all([...together, dispatch(refreshBoard({ boardId: 'board' }))]);

  expect(sentQueries().map(({ loadAncestors }) => Boolean(loadAncestors))).toEqual([true, false]);
});

it('waits for what is at hand no longer than a moment when the line has gone silent', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const { dispatch } = setUp({ id: 'held' });
  dispatch(socketConnect());
  service.mockReturnValue(new Promise<never>(noop));
  const answers: unknown[] = [];
  for (const id of ['held', 'missing'])
    void dispatch(bringInElements([id], []))?.then((isFoundOut) => answers.push([id, isFoundOut]));

  await vi.advanceTimersByTimeAsync(4000);
  expect(answers).toEqual([['held', true]]);
});

it('brings an element of another board with the lines that end at it', async () => {
  const { dispatch, heldIds } = setUp();
  dispatch(socketConnect());
  const line = { id: 'line', elementType: ElementType.LINE_TYPE, location: onCanvas('board') };
  service.mockImplementation(async ({ url }) =>
    answer(served(url === BOARDS_ROUTE ? line : { id: 'note', location: onCanvas('board') }, board)),
  );
  await dispatch(bringInElements(['note'], []));
  expect(heldIds()).toEqual(['board', 'line', 'note']);
});

it('ends a refresh that fails', async () => {
  const afterRefresh = vi.fn();
  service.mockRejectedValue(new Error('Network Error'));
  await expect(setUp().dispatch(refreshBoard({ boardId: 'board', afterRefresh }))).rejects.toThrow();
  expect(afterRefresh).toHaveBeenCalledOnce();
});

it('fetches a fresh board again when the service says that it changed in bulk, and once more for all later changes', async () => {
  const { dispatch, heldIds } = setUp();
  await dispatch(fetchBoard({ boardId: 'board' }));
  service.mockResolvedValue(answer(served({ id: 'copy' })));
  service.mockClear();
  for (const _change of range(9)) dispatch({ type: ELEMENT_FORCE_LOAD, id: 'board', remote: true });
  await vi.waitFor(() => expect(heldIds()).toEqual(['copy']));
  await vi.waitFor(() => expect(service).toHaveBeenCalledTimes(2));
});

it('shows what stands in a cell of a table that it loads anew, not the own words that came too late for it', async () => {
  const table = (...rows: (string | null)[]) => ({ data: rows.map((value) => [{ value }]), colWidthsGU: [10] });
  const { dispatch, getState, sent } = setUp({
    id: 'table',
    elementType: 'TABLE',
    content: { tableContent: table(null) },
  });
  dispatch(updateElement({ id: 'table', changes: { tableContent: table('Elm') } }));

  const lineIds = { row: ['0', 'new'], col: ['0'] };
  const tableEdit = { lineIds, colWidthsGU: [10], cells: [], newLineIds: { row: [], col: [] } };
  const stored = { ...table('Oak', 'Ash'), lineIds };
  service.mockResolvedValue(answer(served({ id: 'table', elementType: 'TABLE', content: { tableContent: stored } })));
  dispatch({ type: 'ELEMENT_UPDATE', remote: true, updates: [{ id: 'table', changes: {}, tableEdit }] } as AppAction);
  for (const action of sent)
    if (isAction<SaveCheckAction>(action, SOCKET_SAVE_CHECK)) dispatch(saveCheckPassed(action.checkId));
  await vi.waitFor(() =>
    expect(readTable(getElements(getState()).get('table')).data.flat()).toEqual([{ value: 'Oak' }, { value: 'Ash' }]),
  );
});

it('takes no word for a new one that stood in a table when its answer was asked for, whatever an earlier one has changed', async () => {
  const table = (...values: (string | null)[]) => ({
    id: 'table',
    elementType: ElementType.TABLE_TYPE,
    content: { tableContent: { data: [values.map((value) => ({ value }))], colWidthsGU: [9, 9] } },
  });
  const { dispatch, getState, sent } = setUp(table(null, null));
  const answers = [Promise.withResolvers<never>(), Promise.withResolvers<never>()];
  for (const { promise } of answers) service.mockReturnValueOnce(promise);
  const fetch = () => dispatch(fetchElements({ elementIds: ['table'], force: true }));

  dispatch(updateElement({ id: 'table', changes: table('Elm', null).content }));
  const requests = [fetch()];
  const check = sent.findLast((action) => isAction<SaveCheckAction>(action, SOCKET_SAVE_CHECK));
  dispatch(saveCheckPassed(check?.checkId ?? ''));
  requests.push(fetch());
  for (const [index, { resolve }] of answers.entries()) {
    resolve(answer(served(table('Oak', 'Ash')), index + 1));
    await requests[index];
  }
  expect(readTable(getElements(getState()).get('table')).data).toEqual([[{ value: 'Oak' }, { value: 'Ash' }]]);
});

const token = new UnsecuredJWT({ permissionId: 'link', aclId: 'p_link', boardId: 'board' }).encode();

it.each([
  ['is live', async () => answer({ token }), [{ elementId: 'board' }, { tokens: token }], 'FETCHED'],
  ['is dead', () => Promise.reject({ response: { status: 403 } }), [{}, { tokens: undefined }], 'FETCHED'],
  ['cannot be checked', () => Promise.reject(new Error('Network Error')), [{}], 'ERRORED'],
])('opens a board by a link that %s', async (_case, exchange, queries, status) => {
  const { dispatch, getState } = setUp();
  service.mockImplementationOnce(exchange);
  dispatch(associatePermissionIdToBoard({ permissionId: 'link', boardId: 'board' }));
  await Promise.allSettled([dispatch(fetchBoard({ boardId: 'board' }))]);

  expect(sentQueries()).toMatchObject(queries);
  expect(getBoardResource(getState(), 'board')?.status).toBe(status);
});

it('leaves out what others send if a reducer fails on it, and loads the board anew once, even if that fails, too', async () => {
  const { dispatch, getState } = setUp(board, { id: 'note' });
  const logged = vi.spyOn(logger, 'error').mockReturnValue();
  dispatch(currentBoardIdSet({ boardId: 'board' }));
  const unreadable = { type: ELEMENT_MOVE_MULTI, moves: [null] };
  service.mockResolvedValue(answer({ elements: { note: null } }));

  expect(() => dispatch(unreadable)).toThrow();
  dispatch({ ...unreadable, remote: true });
  await vi.waitFor(() => expect(getBoardResource(getState(), 'board')?.fetching).toBe(false));
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(sentQueries()).toHaveLength(1);
  expect(getElements(getState()).has('note')).toBe(true);
  expect(logged).toHaveBeenCalledWith(expect.stringContaining(ELEMENT_MOVE_MULTI), expect.any(Error));
});
