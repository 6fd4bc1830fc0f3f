import { act, render } from '@testing-library/react';
import { pick, range } from 'es-toolkit';
import { Profiler } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { registerCard } from '#common/cards/index.ts';
import { registerColumn } from '#common/columns/index.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { ELEMENT_CREATE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { plainViews } from '#common/elements/testing/plainViews.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getPosition, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { CanvasElement } from '../../canvas/CanvasElement.tsx';
import { useCanvasSize } from '../../canvas/useCanvasSize.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { createNewElement } from '../../element/actions/elementCreateActions.ts';
import { moveElements } from '../../element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../../element/actions/elementTrashActions.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { attachmentSetData } from '../../element/attachments/attachmentActions.ts';
import { Card } from '../../element/card/Card.tsx';
import { CardContainer } from '../../element/card/CardContainer.tsx';
import { finishCurrentEditing, startEditingElement } from '../../element/editing/currentlyEditingActions.ts';
import { getElementSize } from '../../element/elementSize.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getCurrentBoardCanvasElementIds } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { notePendingView } from '../../routing/pendingViews.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { AppMiddleware, AppThunk } from '../../store/storeTypes.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { undoRedoMiddleware } from '../../utils/undoRedo/middleware/undoRedoMiddleware.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { configureMeasurementsStore } from '../measurementsStore/configureMeasurementsStore.ts';
import { MeasurementsProvider } from '../measurementsStore/MeasurementsProvider.tsx';
import { getMeasurementsMap } from '../measurementsStore/measurementsSelector.ts';
import { collisionDetectionManager } from './collisionDetectionManager.ts';
import { collisionDetectionMiddleware } from './collisionDetectionMiddleware.ts';
import { noteWriting } from './shiftCause.ts';

const DRAWN_COUNT = 60;
const { OWNER } = PERMISSION_VALUES;

/** Rows of twenty; three rows stand close together, then comes a wide gap. So note 20 is under 0, and 40 under 20. */
function buildNote(index: number) {
  const row = Math.floor(index / 20);
  const location = onCanvas('board', (index % 20) * 40, row * 7 + Math.floor(row / 3) * 20);
  return { id: `n${index}`, location, content: { textContent: convertSimpleStringToTiptapContent('Note') } };
}

const longer = { textContent: convertSimpleStringToTiptapContent('Longer') };
const typeInto = (id: string) => updateElement({ id, changes: longer });

const moveFromElsewhere = (id: string, y: number, autoPush = true, from?: ElementLocation) => ({
  type: ELEMENT_MOVE_MULTI,
  remote: true,
  moves: [{ id, autoPush, from, location: onCanvas('board', 0, y) }],
});

function renderBoard({ count = DRAWN_COUNT, experiments = [ExperimentId.disableAutoShiftLimit] as string[] } = {}) {
  const measurementsStore = configureMeasurementsStore();
  const sentTypes: string[] = [];
  const recordSent: AppMiddleware = () => (next) => (action) => {
    if (action.sync) sentTypes.push(action.type);
    return next(action);
  };
  const store = createAppStore(
    [createThunkMiddleware({ measurementsStore }), undoRedoMiddleware, collisionDetectionMiddleware, recordSent],
    stateAfter(
      setCurrentUser({ _id: 'ada', clientId: '00000a', experiments }),
      loadTestElements(
        { id: 'board', elementType: 'BOARD', location: undefined, acl: { ada: OWNER } },
        ...range(count).map(buildNote),
      ),
    ),
  );
  store.dispatch(currentBoardIdSet({ boardId: 'board' }));
  const gridSize = getGridSize(store.getState());
  const heights = new Map<string | undefined, number>();
  const redrawnIds = new Set<string>();

  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    return new DOMRect(0, 0, 34 * gridSize, (heights.get(this.dataset.elementId) ?? 5) * gridSize);
  });

  function Board() {
    useCanvasSize('board');
    const ids = useAppSelector(getCurrentBoardCanvasElementIds).filter((id) => Number(id.slice(1)) < DRAWN_COUNT);
    return ids.map((id) => (
      <Profiler key={id} id={id} onRender={() => redrawnIds.add(id)}>
        <CanvasElement elementId={id} currentBoardId="board" gridSize={gridSize} permissions={OWNER} />
      </Profiler>
    ));
  }

  render(
    <Provider store={store}>
      <MeasurementsProvider store={measurementsStore}>
        <Board />
      </MeasurementsProvider>
    </Provider>,
  );

  function nextFrame() {
    fakeResizeObserver.reportFreshNodes();
    act(() => void vi.advanceTimersByTime(50));
  }
  nextFrame();
  const getElement = (id: string) => getElements(store.getState()).get(id);

  return {
    measurementsStore,
    gridSize,
    redrawnIds,
    sentTypes,
    nextFrame,
    getElement,
    dispatch: (action: AppAction | AppThunk) => act(() => void store.dispatch(action)),
    getY: (id: string) => getYPosition(getElement(id)),
    setHeight(id: string, height: number, ...moreIds: string[]) {
      const targets = [id, ...moreIds].map((each) => {
        heights.set(each, height);
        return { target: document.querySelector(`[data-element-id="${each}"]`) ?? document.body };
      });
      fakeResizeObserver.report(...targets);
      nextFrame();
    },
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  fakeResizeObserver.install();
  registerCard({ ...plainViews, containerComponent: CardContainer, presentationalComponent: Card });
  collisionDetectionManager.disableCollisionDetection();
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it('redraws only the note that is typed into and the neighbours that move, on a board of 5,000', () => {
  const board = renderBoard({ count: 5000 });
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.redrawnIds.clear();

  board.dispatch(typeInto('n0'));
  board.nextFrame();
  expect(board.redrawnIds).toEqual(new Set(['n0']));

  board.setHeight('n0', 8);
  expect(['n20', 'n40'].map(board.getY)).toEqual([10, 17]);
  expect(board.redrawnIds).toEqual(new Set(['n0', 'n20', 'n40']));
});

it.each([
  [150, 10],
  [151, 7],
])('has a limit unless it is lifted for the user: among %i notes the neighbour ends at %i', (count, y) => {
  const board = renderBoard({ count, experiments: [] });
  board.dispatch(typeInto('n0'));
  board.setHeight('n0', 8);
  expect(board.getY('n20')).toBe(y);
});

it('keeps the distances in a stack whose notes all grow at once, and shrink again', () => {
  const board = renderBoard();
  const getTops = () => ['n0', 'n20', 'n40'].map(board.getY);
  board.dispatch(typeInto('n0'));
  board.setHeight('n0', 8, 'n20', 'n40');
  expect(getTops()).toEqual([0, 10, 20]);
  board.dispatch(typeInto('n0'));
  board.setHeight('n0', 5, 'n20', 'n40');
  expect(getTops()).toEqual([0, 7, 14]);
});

it('keeps the distance of what stands under two notes that grow at once, and shrink again', () => {
  const board = renderBoard();
  board.dispatch(moveElements({ moves: [{ id: 'n20', location: onCanvas('board', 20, 7) }] }));
  const heights = [8, 11, 14, 11, 8, 5];
  const tops = heights.map((height) => {
    board.dispatch(typeInto('n0'));
    board.setHeight('n0', height, 'n1');
    return board.getY('n20');
  });
  expect(tops).toEqual(heights.map((height) => height + 2));
});

it('makes way for a synced copy of the note that is typed into', () => {
  const board = renderBoard();
  board.dispatch(loadTestElements({ ...buildNote(1), elementType: 'CLONE', content: { linkTo: 'n0' } }));
  board.nextFrame();
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.nextFrame();
  board.setHeight('n0', 8, 'n1');
  expect(['n20', 'n21'].map(board.getY)).toEqual([10, 10]);
});

it('goes on shifting when the save of one note is followed at once by the editing of the next', () => {
  const board = renderBoard();
  board.dispatch(typeInto('n1'));
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.nextFrame();
  board.setHeight('n0', 8);
  expect(board.getY('n20')).toBe(10);
});

it('shifts only for what this user changes while the board is still being drawn', () => {
  const board = renderBoard();
  const noteDrawn = notePendingView();
  board.dispatch(startEditingElement({ id: 'n1' }));
  board.dispatch(finishCurrentEditing());
  board.setHeight('n0', 8, 'n1');
  expect(['n20', 'n21'].map(board.getY)).toEqual([7, 10]);
  noteDrawn();
});

it('shifts nothing on the board that somebody opens out of a note', () => {
  const board = renderBoard();
  board.dispatch(currentBoardIdSet({ boardId: 'other' }));
  board.dispatch(startEditingElement({ id: 'n1' }));
  board.dispatch(finishCurrentEditing());
  board.dispatch(currentBoardIdSet({ boardId: 'board' }));
  const noteDrawn = notePendingView();
  board.nextFrame();
  board.setHeight('n0', 8);
  expect(board.getY('n20')).toBe(7);
  noteDrawn();
});

it.each([
  ['somebody else types while this user edits another note', startEditingElement({ id: 'n1' }), { remote: true }],
  ['a change is undone', undefined, { isUndo: true }],
  ['a change is undone before the one after it is drawn', typeInto('n1'), { isUndo: true }],
])('shifts nothing when %s', (_case, before, flags) => {
  const board = renderBoard();
  if (before) board.dispatch(before);
  board.dispatch({ ...typeInto('n0'), ...flags });
  board.setHeight('n0', 8);
  expect(board.getY('n20')).toBe(7);
});

it('leaves the neighbours of a column to whoever puts something into it, and shifts them for what is written there', () => {
  registerColumn({ ...plainViews, containerComponent: CardContainer, presentationalComponent: Card });
  const board = renderBoard();
  board.dispatch(
    loadTestElements({ ...buildNote(0), elementType: 'COLUMN' }, { id: 'written', location: inList('n0') }),
  );
  board.nextFrame();
  board.dispatch(startEditingElement({ id: 'written' }));
  const moves = [{ id: 'n5', from: onCanvas('board'), location: inList('n0') }];
  const insertion = { type: ELEMENT_MOVE_MULTI, remote: true, moves };
  board.dispatch(insertion);
  board.setHeight('n0', 6);
  expect(board.getY('n20')).toBe(7);
  board.setHeight('n0', 8);
  expect(board.getY('n20')).toBe(9);
});

it.each([
  ['a note, and somebody puts something into a column,', 'n0', 'n1', [8, 10]],
  ['a column, and somebody puts something into it,', 'written', 'n0', [7, 9]],
  ['the title of a column, and somebody puts something into it,', 'n0', 'n0', [7, 9]],
])(
  'goes on making way for whoever writes in %s in the frame in which the text is saved',
  (_case, editedId, listId, tops) => {
    registerColumn({ ...plainViews, containerComponent: CardContainer, presentationalComponent: Card });
    const board = renderBoard();
    board.dispatch(loadTestElements({ ...buildNote(Number(listId.slice(1))), elementType: 'COLUMN' }));
    board.dispatch(loadTestElements({ id: 'written', location: inList(listId) }));
    board.nextFrame();
    board.dispatch(startEditingElement({ id: editedId }));
    const moves = [{ id: 'n5', from: onCanvas('board'), location: inList(listId) }];
    board.dispatch({ type: ELEMENT_MOVE_MULTI, remote: true, moves } as AppAction);
    board.dispatch(typeInto(editedId));
    const shownTops = [6, 8].map((height) => {
      board.setHeight('n0', height);
      return board.getY('n20');
    });
    expect(shownTops).toEqual(tops);
  },
);

it.each([
  [true, ['ELEMENT_UPDATE', 'ELEMENT_MOVE_MULTI']],
  [false, []],
])('sends the shifts of a change just as the change itself is sent: %s', (sync, sentTypes) => {
  const board = renderBoard();
  board.dispatch({ ...typeInto('n0'), sync });
  board.setHeight('n0', 8);
  expect(board.getY('n20')).toBe(10);
  expect(board.sentTypes).toEqual(sentTypes);
});

it.each([
  ['a push', true, 21],
  ['a hand', false, 17],
  ['an undone removal', false, 21, buildTrashLocation({ currentBoardId: 'board', addedDate: 1 })],
] as const)('under a note that grew here, what %s from elsewhere has put there ends at its place', (...row) => {
  const [, autoPush, y, from] = row;
  const board = renderBoard();
  board.dispatch(startEditingElement({ id: 'n20' }));
  board.setHeight('n20', 10);
  board.dispatch(moveFromElsewhere('n20', 10));
  board.dispatch(moveFromElsewhere('n40', 17, autoPush, from));
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(board.getY('n40')).toBe(y);
});

it.each([
  ['an edit', { ...typeInto('n0'), remote: true }],
  ['a load after an outage', loadTestElements({ ...buildNote(0), content: longer, meta: { modifiedBy: 'ada' } })],
])(
  'makes way once more where two texts, joined by %s, are longer than either of their writers could see',
  (_by, join) => {
    const board = renderBoard();
    board.dispatch(startEditingElement({ id: 'n0' }));
    board.setHeight('n0', 8);
    board.dispatch(selectOnlyElements({ ids: ['n1'] }));
    board.nextFrame();
    board.dispatch(join);
    board.setHeight('n0', 12);
    expect(board.getY('n20')).toBe(10);
    for (let frame = 0; frame < 12; frame++) board.nextFrame();
    expect(board.getY('n20')).toBe(13);
  },
);

it.each([
  ['parts two notes that two people have put in the same free place at once', 900, [7], [0, 6]],
  ['leaves a new note on the one on which somebody has put it', 900, undefined, [0, 0]],
  ['moves nothing when two people lay something on the same note at once', 0, [7], [0, 0]],
])('%s', (_case, left, crossedSteps, tops) => {
  const board = renderBoard();
  const location = onCanvas('board', left, 0);
  const [own, other] = ['n-1', 'n-2'].map((id) => ({ type: ELEMENT_CREATE, id, elementType: 'CARD', location }));
  board.dispatch({ ...own, transactionId: 7 });
  board.dispatch({ ...other, remote: true, crossedSteps });
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(['n-1', 'n-2'].map((id) => board.getY(id) ?? 0).sort()).toEqual(tops);
});

it('moves on a note that somebody has thrown away, and takes back where another one has grown meanwhile', () => {
  const board = renderBoard();
  const trash = buildTrashLocation({ currentBoardId: 'board', addedDate: 1 });
  const removal = { type: ELEMENT_MOVE_MULTI, remote: true, moves: [{ id: 'n20', location: trash }] };
  board.dispatch(removal);
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.setHeight('n0', 12);
  board.dispatch(moveFromElsewhere('n20', 7, false));
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(board.getY('n20')).toBe(13);
});

it('moves on a note that comes back from the trash to where it stood before it was pushed here', () => {
  const board = renderBoard();
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.setHeight('n0', 12);
  board.dispatch(moveElementsToTrash({ currentBoardId: 'board', elementIds: ['n20'] }));
  const trash = buildTrashLocation({ currentBoardId: 'board', addedDate: 1 });
  board.dispatch(moveFromElsewhere('n20', 7, false, trash));
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(board.getY('n20')).toBe(13);
});

it('moves a note on again that is pushed back under another one as soon as it has made way', () => {
  const board = renderBoard();
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.setHeight('n0', 12);
  for (let push = 0; push < 2; push++) {
    board.dispatch(moveFromElsewhere('n20', 7));
    for (let frame = 0; frame < 9; frame++) board.nextFrame();
    expect(board.getY('n20')).toBe(13);
  }
});

it.each([
  ['undoes a move of a note that a neighbour has pushed on since, and redoes it to there', true, [0, 104]],
  ['leaves a note that somebody has moved on since', false, [104, 104]],
])('%s', (_name, isPushed, expected) => {
  const { dispatch, getY } = renderBoard();
  dispatch(moveElements({ moves: [{ id: 'n0', location: onCanvas('board', 0, 100) }] }));
  dispatch(moveFromElsewhere('n0', 104, isPushed, onCanvas('board', 0, 100)));
  dispatch(undoAction());
  const undone = getY('n0');
  dispatch(redoAction());
  expect([undone, getY('n0')]).toEqual(expected);
});

const putAt = (x: number, y: number) => moveElements({ moves: [{ id: 'n20', location: onCanvas('board', x, y) }] });
const recreate = createNewElement({ id: 'n-1', elementType: 'CARD', location: onCanvas('board', 0, 7) });

it.each([
  ['makes room for a note whose move away is undone', 'n20', [putAt(200, 7)], undoAction, 13],
  [
    'makes room for a note whose move back is redone',
    'n20',
    [putAt(200, 7), putAt(0, 7), undoAction()],
    redoAction,
    13,
  ],
  ['makes room for a note whose creation is redone', 'n-1', [putAt(200, 7), recreate, undoAction()], redoAction, 13],
  ['leaves a note on the one on which it lay before', 'n20', [putAt(0, 3), undoAction()], redoAction, 3],
])('%s, when somebody else has written above it meanwhile', (_case, id, steps, replay, y) => {
  const board = renderBoard();
  for (const step of steps) board.dispatch(step);
  board.dispatch({ ...typeInto('n0'), remote: true });
  board.setHeight('n0', 12);
  board.dispatch(replay());
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(getPosition(board.getElement(id))).toMatchObject({ x: 0, y });
});

it.each([
  ['its move away is undone', [putAt(200, 7), undoAction()]],
  ['its removal is undone', [moveElementsToTrash({ currentBoardId: 'board', elementIds: ['n20'] }), undoAction()]],
  ['its move there is undone and redone', [undoAction(), redoAction()]],
])('leaves a note on one that somebody had moved before it was put there, when %s', (_case, steps) => {
  const board = renderBoard();
  board.dispatch(moveFromElsewhere('n1', 200, false));
  for (const step of [putAt(0, 203), ...steps]) board.dispatch(step);
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(['n1', 'n20'].map(board.getY)).toEqual([200, 203]);
});

it('makes room where an undo brings a note back to what somebody else has written in meanwhile', () => {
  const { dispatch, getY, nextFrame } = renderBoard();
  const transactionId = getNewTransactionId();
  dispatch(createNewElement({ id: 'n-1', elementType: 'CARD', location: onCanvas('board', 0, 0), transactionId }));
  dispatch(moveElements({ moves: [{ id: 'n0', location: inList('n-1') }], transactionId }));
  dispatch({ ...typeInto('n-1'), remote: true });
  dispatch(undoAction());
  nextFrame();
  act(() => void vi.advanceTimersByTime(1000));
  expect(Math.abs((getY('n-1') ?? 0) - (getY('n0') ?? 0))).toBeGreaterThanOrEqual(5);
});

it('undoes a typed title together with its shifts and the rest of its gesture, and a colour before that', () => {
  const board = renderBoard();
  const getLook = () => Object.values(pick(getContent(board.getElement('n0')) ?? {}, ['title', 'caption', 'color']));
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.setHeight('n0', 8);
  const transactionId = getNewTransactionId();
  board.dispatch(updateElement({ id: 'n0', changes: { title: 'Longer' }, transactionId }));
  board.dispatch(updateElement({ id: 'n0', changes: { color: 'red' } }));
  board.dispatch(updateElement({ id: 'n0', changes: { caption: 'Tree' }, transactionId }));

  board.dispatch(undoAction());
  expect([...getLook(), board.getY('n20')]).toEqual(['Longer', 'Tree', null, 10]);
  board.dispatch(undoAction());
  expect([...getLook(), board.getY('n20')]).toEqual([null, null, null, 7]);
});

it('undoes a typed title together with its shifts although a picture has come elsewhere meanwhile', () => {
  const board = renderBoard();
  board.dispatch(putAt(0, 8));
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.dispatch(attachmentSetData('n1', {}));
  board.setHeight('n0', 8);
  expect(board.getY('n20')).toBe(11);
  board.dispatch(updateElement({ id: 'n0', changes: { title: 'Longer' } }));
  board.dispatch(undoAction());
  expect(board.getY('n20')).toBe(8);
});

it('undoes what is written right after a save with its own shifts, and not with those of the synced copies', () => {
  const board = renderBoard();
  board.dispatch(loadTestElements({ ...buildNote(1), elementType: 'CLONE', content: { linkTo: 'n0' } }));
  board.nextFrame();
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.dispatch(typeInto('n0'));
  noteWriting();
  board.setHeight('n0', 8, 'n1');
  board.dispatch(updateElement({ id: 'n0', changes: { textContent: convertSimpleStringToTiptapContent('Longest') } }));

  board.dispatch(undoAction());
  expect(['n20', 'n21'].map(board.getY)).toEqual([7, 10]);
});

it('leaves to others what they lay on a note that has grown here, once everything is saved', () => {
  const board = renderBoard();
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.setHeight('n0', 12);
  board.dispatch(finishCurrentEditing());
  act(() => void vi.advanceTimersByTime(11_000));
  board.dispatch({ ...typeInto('n1'), remote: true });
  board.dispatch(moveFromElsewhere('n20', 7));
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(board.getY('n20')).toBe(7);
});

it('leaves what a late preview has pushed where it is when only the note below that is taken back', () => {
  const board = renderBoard();
  board.dispatch(putAt(0, 8));
  board.dispatch(moveElements({ moves: [{ id: 'n40', location: onCanvas('board', 0, 15) }] }));
  board.dispatch(updateElement({ id: 'n0', changes: longer, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
  board.setHeight('n0', 8);
  const getPlaces = () => ['n20', 'n40'].map(board.getY);
  expect(getPlaces()).toEqual([11, 18]);
  board.dispatch(undoAction());
  expect(getPlaces()).toEqual([11, 14]);
  board.dispatch(undoAction());
  expect(getPlaces()).toEqual([7, 14]);
});

it('leaves a note where this user had put it when an undo lets another one grow over it again', () => {
  const board = renderBoard();
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.setHeight('n0', 12);
  board.dispatch(moveElements({ moves: [{ id: 'n20', location: onCanvas('board', 0, 7) }] }));
  board.setHeight('n0', 5);
  board.dispatch(selectOnlyElements({ ids: ['n1'] }));
  for (let frame = 0; frame < 12; frame++) board.nextFrame();

  const place = board.getY('n20');
  board.dispatch({ ...typeInto('n0'), isUndo: true });
  board.setHeight('n0', 12);
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(board.getY('n20')).toBe(place);
});

it('leaves a note on the one that is folded under it when that is undone, also after somebody else has written', () => {
  const board = renderBoard();
  board.dispatch(putAt(0, 3));
  board.dispatch({ ...typeInto('n20'), remote: true });
  board.dispatch(updateElement({ id: 'n0', changes: { collapsed: true } }));
  board.setHeight('n0', 2);
  board.dispatch(undoAction());
  board.setHeight('n0', 5);
  for (let frame = 0; frame < 12; frame++) board.nextFrame();
  expect(board.getY('n20')).toBe(3);
});

it('switches off when a selection ends the editing', () => {
  const board = renderBoard();
  board.dispatch(startEditingElement({ id: 'n0' }));
  board.dispatch(selectOnlyElements({ ids: ['n1'] }));
  board.nextFrame();
  expect(collisionDetectionManager.enabled).toBe(false);
});

it('keeps nothing measured of a note that has gone', () => {
  const board = renderBoard();
  board.setHeight('n0', 50);
  const getHeight = () => {
    const note = board.getElement('n0');
    return note && getElementSize(note, board.gridSize).height / board.gridSize;
  };
  expect(getHeight()).toBe(50);

  board.dispatch(moveElementsToTrash({ currentBoardId: 'board', elementIds: ['n0'] }));
  board.nextFrame();
  expect(getMeasurementsMap(board.measurementsStore.getState()).has('n0')).toBe(false);
  expect(getHeight()).toBeLessThan(50);
});
