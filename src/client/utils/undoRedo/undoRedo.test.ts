import { noop, omitBy } from 'es-toolkit';
import { describe, expect, it, vi } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { createBatchAction, flattenBatch } from '#common/actions/batchActions.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { toTracedText } from '#common/documentEditor/merge/testing/tracedText.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import {
  getContent,
  getElementType,
  getLocation,
  getSection,
  getTextContent,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { getCopyMark, getHandWork } from '#common/elements/utils/handWork.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { rawFromText } from '#common/utils/editor/rawUtils.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { convertToClone, createDuplicates } from '../../element/actions/elementCopyActions.ts';
import { createNewElement, deleteElement } from '../../element/actions/elementCreateActions.ts';
import { createAndEditElement, updateSelectedElements } from '../../element/actions/elementEditActions.ts';
import { atomicMoveAndUpdate, moveElements } from '../../element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../../element/actions/elementTrashActions.ts';
import { setElementType, updateElement, updateMultipleElements } from '../../element/actions/elementUpdateActions.ts';
import { duplicationComplete, duplicationProcessing } from '../../element/duplicate/elementDuplicateActions.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { selectElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { isHistoryRequest, locationChanged } from '../../routing/routingActions.ts';
import { getLocationPathname } from '../../routing/routingSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { loadTestElements, updateElementAcl } from '../../testing/elementActions.ts';
import { beforeStep } from './comingSteps.ts';
import { redoAction, undoAction } from './undoRedoActions.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID, UndoNotice } from './undoRedoConstants.ts';
import {
  getUndoRedoState,
  selectCanRedo,
  selectCanUndo,
  selectIsUndoing,
  selectUndoNotice,
} from './undoRedoSelector.ts';
import { endUndoOperation, startUndoOperation } from './undoRedoStackActions.ts';
import { getNewTransactionId } from './undoRedoTransactionManager.ts';

type Step = Action | AppThunk<unknown>;

const STROKE = { id: 'stroke', size: 1, points: [[0, 0, 0]] };
const LABEL = { lineLabel: 'Milk', lineLabelEnabled: true };
const NEW_NOTE = { id: 'new', elementType: 'CARD', location: onCanvas('board', 5, 5) } as const;

function setUp() {
  const store = createBoardStore(
    { id: 'note', location: onCanvas('board', 1, 1), content: { textContent: 'Milk', color: 'red' } },
    { id: 'twin', location: onCanvas('board', 2, 2), content: { textContent: 'Milk' } },
    { id: 'empty', location: onCanvas('board', 3, 3), content: {} },
    { id: 'column', elementType: 'COLUMN', location: onCanvas('board'), content: { title: 'Shop' } },
    { id: 'inner', elementType: 'BOARD', location: onCanvas('board') },
  );
  const run = (...steps: Step[]) => {
    for (const step of steps) store.dispatch(step);
  };
  // A key that is taken back stays as null or false, which reads like none.
  const picture = () =>
    getElements(store.getState())
      .map((each) => [getElementType(each), getLocation(each), omitBy(getContent(each) ?? {}, (value) => !value)])
      .toObject();
  return { ...store, run, picture };
}

const change = (id: string, changes: ElementContent, transactionId?: number) =>
  updateElement({ id, changes, transactionId });
const move = (id: string, location: ElementLocation, transactionId?: number) =>
  moveElements({ moves: [{ id, location }], transactionId });
const byBob = (action: object & Action) => ({
  ...action,
  remote: true,
  timestamp: Date.now(),
  user: { _id: 'bob' },
});
const bobMoves = (id: string, location: ElementLocation) =>
  byBob({ ...{ moves: [{ id, location }] }, type: 'ELEMENT_MOVE_MULTI' });
const visit = (pathname: string) => locationChanged({ pathname, search: '', hash: '', query: {}, action: 'PUSH' });

describe('one gesture is one step', () => {
  it.each<[string, (id: number) => Step[]]>([
    ['a new note', () => [createAndEditElement(NEW_NOTE)]],
    ['a changed and a new value', () => [change('note', { color: 'blue', width: 20 })]],
    [
      'a change of the selection',
      () => [selectElements({ ids: ['note', 'twin'] }), updateSelectedElements({ changes: { locked: true } })],
    ],
    ['a move into a list', () => [move('note', inList('column'))]],
    [
      'two moves, the second to another board',
      (id) => [move('note', onCanvas('board', 9, 9), id), move('note', onCanvas('inner'), id)],
    ],
    [
      'a move with a change',
      () => [atomicMoveAndUpdate({ id: 'note', location: inList('column'), changes: { width: 12 } })],
    ],
    [
      'trashing a full and an empty note',
      () => [moveElementsToTrash({ currentBoardId: 'board', elementIds: ['note', 'empty'] })],
    ],
    [
      'a caption that is shown, and written',
      () => [change('note', { showCaption: true }, 1), change('note', { caption: 'Mine' }, 1)],
    ],
    ['a deletion', () => [deleteElement({ id: 'note' })]],
    [
      'copies',
      () => [
        createDuplicates(
          ['note', 'column'].map((originalElementId) => ({ originalElementId, newElementLocation: onCanvas('inner') })),
        ),
      ],
    ],
    [
      'a change of type',
      () => [setElementType({ id: 'column', elementType: 'BOARD', changes: { title: 'Shops', color: 'green' } })],
    ],
    ['a conversion to a clone', () => [convertToClone({ id: 'twin', originalElementId: 'note' })]],
    [
      'one value twice in a batch',
      () => [createBatchAction({ actions: [change('note', { color: 'blue' }), change('note', { color: 'green' })] })],
    ],
    [
      'one value in two batches',
      (transactionId) =>
        ['blue', 'green'].map((color) => createBatchAction({ actions: [change('note', { color })], transactionId })),
    ],
    [
      'a note made, filled, retyped and moved',
      (transactionId) => [
        createNewElement({ ...NEW_NOTE, transactionId }),
        change('new', { textContent: 'Eggs' }, transactionId),
        setElementType({ id: 'new', elementType: 'DOCUMENT', transactionId }),
        move('new', onCanvas('inner'), transactionId),
      ],
    ],
    [
      'an operation',
      () => [
        startUndoOperation('move'),
        move('note', onCanvas('inner')),
        createNewElement(NEW_NOTE),
        endUndoOperation(),
      ],
    ],
  ])('%s', (_name, getSteps) => {
    const { run, picture, getState, dispatched } = setUp();
    const before = picture();
    run(...getSteps(getNewTransactionId()));
    const after = picture();
    expect(after).not.toEqual(before);

    for (let round = 0; round < 2; round++) {
      run(undoAction());
      expect([picture(), selectCanUndo(getState())]).toEqual([before, false]);
      run(redoAction());
      expect([picture(), selectCanRedo(getState())]).toEqual([after, false]);
    }
    const replayed = dispatched.flatMap(flattenBatch).filter(({ isUndo, isRedo }) => isUndo || isRedo);
    expect(replayed.filter(({ type, sync }) => !sync && !type.includes('EDIT'))).toEqual([]);
  });
});

it.each<[string, Step]>([
  ['selecting', selectElements({ ids: ['note'], transactionId: 9999 })],
  ['opening a board', visit('/inner')],
  ['saving what is stored', change('note', { textContent: 'Milk' })],
  ['a drop on the spot', move('twin', onCanvas('board', 2, 2))],
  ['a silent change', updateElement({ id: 'twin', changes: { width: 9 }, silent: true })],
  ['a change that is not to be recorded', change('twin', { width: 9 }, -1)],
  ['a change by somebody else', byBob(change('twin', { width: 9 }))],
])('makes no step of %s, and keeps the way forward', (_name, step) => {
  const { run, getState } = setUp();
  run(change('note', { color: 'blue' }), undoAction(), step);
  expect([selectCanUndo(getState()), selectCanRedo(getState())]).toEqual([false, true]);
});

describe('the work of others', () => {
  const newColumn = createNewElement({ ...NEW_NOTE, elementType: 'COLUMN' });

  it.each<[string, Step[]]>([
    ['a value changed again', [change('note', { color: 'blue' }), byBob(change('note', { color: 'green' }))]],
    ['an element moved on', [move('note', onCanvas('board', 8, 8)), bobMoves('note', inList('column'))]],
    [
      'a note locked where it was put',
      [move('note', onCanvas('board', 8, 8)), byBob(change('note', { locked: true }))],
    ],
    ['a new note written into', [createNewElement(NEW_NOTE), byBob(change('new', { textContent: 'Mine' }))]],
    [
      'the same, touched by this user since',
      [createNewElement(NEW_NOTE), byBob(change('new', { textContent: 'Mine' })), change('new', { width: 9 }, -1)],
    ],
    ['a new column filled', [newColumn, bobMoves('note', inList('new'))]],
    [
      'a caption that the former type does not show',
      [
        createNewElement({ ...NEW_NOTE, elementType: 'ANNOTATION', transactionId: -1 }),
        setElementType({ id: 'new', elementType: 'SKETCH' }),
        byBob(change('new', { caption: 'Mine', showCaption: true })),
      ],
    ],
    ['a label gone on with', [change('note', LABEL), byBob(change('note', { lineLabel: 'Milk and tea' }))]],
    ['a caption shown for others', [change('note', { showCaption: true }), byBob(change('note', { caption: 'Mine' }))]],
    [
      'a due date in a pill shown for others',
      [
        change('note', { showDueDate: true, hasDueDateTime: false, dueDate: null }),
        byBob(change('note', { showDueDate: true, hasDueDateTime: false, dueDate: { timestamp: 1 } })),
      ],
    ],
    [
      'a type changed again',
      [
        setElementType({ id: 'note', elementType: 'DOCUMENT' }),
        byBob({ ...{ id: 'note', elementType: 'TASK' }, type: 'ELEMENT_SET_TYPE' }),
      ],
    ],
  ])('stays: %s', (_name, steps) => {
    const { run, picture, getState } = setUp();
    run(...steps);
    const before = picture();
    run(undoAction());
    expect([picture(), selectCanUndo(getState()), selectCanRedo(getState())]).toEqual([before, false, false]);
  });

  it('does not count where the service has stored it before the step, though it was heard of later', () => {
    const { run, element, getState } = setUp();
    const crossing = { ...byBob(change('note', { color: 'blue' })), crossedSteps: [7] };
    run(change('note', { color: 'blue' }, 7), crossing, undoAction());
    expect([getContent(element('note'))?.color, selectUndoNotice(getState())]).toEqual(['red', null]);
  });

  it('leaves a board with its name and looks where it goes on in what was a column', () => {
    const { run, element } = setUp();
    const looks = { title: 'Shops', color: 'green' };
    run(
      move('note', inList('column')),
      setElementType({ id: 'column', elementType: 'BOARD', transactionId: 7 }),
      change('column', looks, 7),
      byBob(change('note', { textContent: 'Milk, oats' })),
      undoAction(),
    );
    expect(element('column')?.toJS()).toMatchObject({ elementType: 'BOARD', content: looks });
  });

  it('stays while the rest of the step is undone and redone', () => {
    const { run, element } = setUp();
    run(change('note', { color: 'blue', width: 20 }), byBob(change('note', { color: 'green' })), undoAction());
    expect(getContent(element('note'))).toMatchObject({ color: 'green', width: null });
    run(redoAction());
    expect(getContent(element('note'))).toMatchObject({ color: 'green', width: 20 });
  });
});

it('says so when only some of the moved notes go back', () => {
  const { run, element, getState } = setUp();
  const moves = ['note', 'twin'].map((id) => ({ id, location: onCanvas('inner') }));
  run(moveElements({ moves }), bobMoves('note', onCanvas('inner', 9, 9)), undoAction());
  expect(getLocation(element('note'))).toMatchObject(onCanvas('inner', 9, 9));
  expect(getLocation(element('twin'))).toMatchObject(onCanvas('board', 2, 2));
  expect(selectUndoNotice(getState())).toBe(UndoNotice.OVERTAKEN);
});

it('says nothing when a redo brings back the rest of a step, of which something has stayed in its place', () => {
  const { run, element, getState } = setUp();
  const moves = ['note', 'twin'].map((id) => ({ id, location: onCanvas('inner') }));
  const location = { parentId: 'inner', section: 'CANVAS' } as const;
  run(moveElements({ moves }), undoAction(), bobMoves('note', onCanvas('inner')), redoAction());
  expect([element('note'), element('twin')].map((each) => getLocation(each))).toMatchObject([location, location]);
  expect(selectUndoNotice(getState())).toBeNull();
});

it.each<[string, Step, unknown[], UndoNotice]>([
  ['changed again', byBob(change('note', { color: 'green' })), ['CANVAS', 'green'], UndoNotice.OVERTAKEN],
  [
    'put into the trash',
    bobMoves('note', { parentId: 'board-trash', section: 'TRASH' }),
    ['TRASH', 'blue'],
    UndoNotice.OVERTAKEN,
  ],
  ['deleted', byBob({ ...{ id: 'note' }, type: 'ELEMENT_DELETE' }), [undefined, undefined], UndoNotice.GONE],
])(
  'says so when nothing is left of a step, and leaves the one before it to the next press: %s',
  (_name, step, left, notice) => {
    const { run, element, getState } = setUp();
    run(change('twin', { color: 'blue' }), change('note', { color: 'blue' }), step, undoAction());
    const picture = () => [getSection(element('note')), getContent(element('note'))?.color];
    expect([getContent(element('twin'))?.color, picture()]).toEqual(['blue', left]);
    expect(selectUndoNotice(getState())).toBe(notice);

    run(undoAction());
    expect([getContent(element('twin'))?.color, picture()]).toEqual([null, left]);
  },
);

it.each<[string, (id: string) => Step, boolean]>([
  ['changes', (id) => change(id, { color: 'blue' }), false],
  ['creates', () => createNewElement(NEW_NOTE), false],
  ['moves to another board', (id) => move(id, onCanvas('own')), false],
  ['moves from another board', () => move('mine', onCanvas('board')), false],
  ['deletes', (id) => deleteElement({ id }), false],
  ['comments', () => createNewElement({ ...NEW_NOTE, elementType: 'COMMENT_THREAD' }), true],
  ['reacts', (id) => updateElement({ id, changes: { reactions: ['1F44D'] }, updateType: 'REACTION' }), true],
])('once a board is only open for comments, undoes no step that %s', (_name, makeStep, isUndone) => {
  const { run, picture, element, getState } = setUp();
  run(
    loadTestElements(
      { id: 'own', elementType: 'BOARD', location: undefined, acl: { ada: PERMISSION_VALUES.OWNER } },
      { id: 'mine', location: onCanvas('own') },
      { id: 'other', location: onCanvas('own') },
    ),
    change('other', { color: 'blue' }),
  );
  const before = picture();
  run(makeStep('note'));
  const after = picture();
  run(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_AND_FEEDBACK } }), undoAction());
  expect(picture()).toEqual(isUndone ? before : after);
  expect(selectUndoNotice(getState())).toBe(isUndone ? null : UndoNotice.FORBIDDEN);

  run(undoAction());
  expect(getContent(element('other'))?.color).toBeNull();
});

it('takes back the rest of a step when one of its elements lies where the user may only read by now', () => {
  const { run, element, getState } = setUp();
  const ids = ['note', 'twin'];
  run(
    loadTestElements({
      id: 'closed',
      elementType: 'BOARD',
      location: undefined,
      acl: { ada: PERMISSION_VALUES.READ_ONLY },
    }),
    updateMultipleElements({ updates: ids.map((id) => ({ id, changes: { color: 'blue' } })) }),
    bobMoves('note', onCanvas('closed')),
    undoAction(),
  );
  expect(ids.map((id) => getContent(element(id))?.color)).toEqual(['blue', null]);
  expect(selectUndoNotice(getState())).toBe(UndoNotice.FORBIDDEN);
});

it('takes a deleted note out of the trash, where the service has put it for the sake of others, as it is by now', () => {
  const { run, element, getState } = setUp();
  const inTrash = { parentId: 'board-trash', section: 'TRASH' } as const;
  run(deleteElement({ id: 'empty' }), loadTestElements({ id: 'empty', location: inTrash, content: { title: 'Mine' } }));
  run(undoAction());
  expect(element('empty')?.toJS()).toMatchObject({ location: onCanvas('board', 3, 3), content: { title: 'Mine' } });
  expect(selectUndoNotice(getState())).toBeNull();
});

it('leaves an element where it is when the place that it came from is gone', () => {
  const { run, element } = setUp();
  run(
    move('twin', onCanvas('inner')),
    move('twin', onCanvas('board', 9, 9)),
    bobMoves('inner', { parentId: 'board-trash', section: 'TRASH' }),
    undoAction(),
  );
  expect(getLocation(element('twin'))).toMatchObject(onCanvas('board', 9, 9));
});

it('puts no board back into one that now lies in it', () => {
  const { run, element, getState } = setUp();
  run(loadTestElements({ id: 'outer', elementType: 'BOARD', location: onCanvas('inner') }));
  run(move('outer', onCanvas('board')), bobMoves('inner', onCanvas('outer')), undoAction());
  expect(getLocation(element('outer'))).toMatchObject(onCanvas('board'));
  expect(selectUndoNotice(getState())).toBe(UndoNotice.OVERTAKEN);
});

it('takes back only its own words of a text that somebody else went on with', () => {
  const { run, element } = setUp();
  const write = (text: string) => change('note', { textContent: convertSimpleStringToTiptapContent(text) });
  const getText = () => getEditorJsonText(getTextContent(element('note')));
  run(write('an oak'), write('an old oak'), byBob(write('an old oak by the pond')), undoAction());
  expect(getText()).toBe('an oak by the pond');
  run(redoAction());
  expect(getText()).toBe('an old oak by the pond');
});

it.each([
  ['a sentence like the one that came before it', 'to arrive.', ' Call the printer.', ' Call the plumber.', 'before'],
  ['the words between two others', 'Friday.', ' alpha', ' beta', 'after'],
  ['the first word', '', 'Oak', ' and elm', 'after'],
])('takes back %s, and brings it back to its place', (_name, text, own, others, place) => {
  const { run, element } = setUp();
  const write = (...pieces: [string, string][]) => change('note', { textContent: toTracedText(pieces) });
  const getText = () => getEditorJsonText(getTextContent(element('note')));
  const joined: [string, string][] = [
    ['own', own],
    ['others', others],
  ];
  if (place === 'before') joined.reverse();

  run(write(['old', text]), write(['old', text], ['own', own]), byBob(write(['old', text], ...joined)), undoAction());
  expect(getText()).toBe((text + others).trimStart());
  run(redoAction());
  expect(getText()).toBe(text + joined.map(([, words]) => words).join(''));
});

it.each([
  ['note', 'Milk, tea', 'Milk, tea, jam', 'Milk, jam'],
  ['empty', 'tea', 'tea, jam', ', jam'],
])('takes back the first words of the %s too, and brings them back', (id, own, joined, rest) => {
  const { run, element } = setUp();
  const getText = () => getEditorJsonText(getTextContent(element(id)));
  for (const write of [rawFromText<string>, convertSimpleStringToTiptapContent]) {
    run(change(id, { textContent: write(own) }), byBob(change(id, { textContent: write(joined) })), undoAction());
    expect(getText()).toBe(rest);
    run(redoAction());
    expect(getText()).toBe(joined);
    run(change(id, { textContent: id === 'note' ? 'Milk' : null }));
  }
});

it('ends the way forward with a new step', () => {
  const { run, element } = setUp();
  run(change('note', { color: 'blue' }), undoAction(), change('note', { width: 20 }), redoAction());
  expect(getContent(element('note'))?.color).toBe('red');
});

it('goes back to the board on which a drag began, and forward to where it ended', () => {
  const { run, getState } = setUp();
  run(visit('/board'), startUndoOperation('move'), visit('/between'), startUndoOperation('move'), visit('/inner'));
  run(move('note', onCanvas('inner')), endUndoOperation(), undoAction());
  expect(getLocationPathname(getState())).toBe('/board');
  run(redoAction());
  expect(getLocationPathname(getState())).toBe('/inner');
});

it.each<[string, Step[], string[]]>([
  ['goes back to the board on which the change was made', [], ['/inner']],
  ['stays when that board is gone', [deleteElement({ id: 'inner', transactionId: -1 })], []],
])('on another board, an undo %s', (_name, steps, expected) => {
  const { run, dispatched } = setUp();
  run(currentBoardIdSet({ boardId: 'inner' }), change('note', { color: 'blue' }), ...steps);
  run(visit('/board'), currentBoardIdSet({ boardId: 'board' }), undoAction());
  const requests = dispatched.filter(isHistoryRequest).map(({ payload }) => ('url' in payload ? payload.url : ''));
  expect(requests).toEqual(expected);
});

it('lets go of a note whose creation is undone, and brings it back as it was last', () => {
  const { run, getState, element, selectedIds } = setUp();
  const preview = { title: 'Oaks' };
  run(createAndEditElement(NEW_NOTE), change('new', { link: preview }, -1), undoAction());
  expect([selectedIds(), getCurrentlyEditingId(getState())]).toEqual([[], null]);
  run(redoAction());
  expect([getContent(element('new'))?.link, getCurrentlyEditingId(getState())]).toEqual([preview, null]);
});

describe('an undone creation', () => {
  const create = (elementType: ElementType, content?: ElementContent) =>
    createNewElement({ ...NEW_NOTE, elementType, content });
  const undoTwice = (run: (...steps: Step[]) => void) =>
    run(move('new', onCanvas('board', 6, 5)), undoAction(), undoAction());
  const reaction = { userId: 'bob', emojiCode: '2705', timestamp: 1 };

  describe.each<[string, (elementType: ElementType, content: ElementContent) => Step]>([
    ['was seen to come', (_elementType, content) => ({ ...change('new', content), remote: true })],
    [
      'was fetched',
      (elementType, content) => loadTestElements({ id: 'new', elementType, location: NEW_NOTE.location, content }),
    ],
  ])('leaves what %s from another window', (_name, bring) => {
    it.each<[ElementType, ElementContent]>([
      ['TABLE', { tableContent: { data: [[{ value: 'Apples' }]] } }],
      ['SKETCH', { drawing: { paths: [STROKE], svg: '', width: 1, height: 1 } }],
      ['LINK', { url: 'https://oak.example' }],
      ['LINK', { title: 'Oaks to visit' }],
      ['LINE', { lineLabel: 'leads to', lineLabelEnabled: true }],
      ['DOCUMENT', { textContent: 'Minutes' }],
      ['IMAGE', { caption: 'An oak', showCaption: false }],
      ['COLUMN', { title: 'Fruit' }],
      ['BOARD', { welcomeMessage: 'Take an apple' }],
      ['TASK', { dueDate: { timestamp: 1 } }],
      ['TASK', { isComplete: true }],
      ['CARD', { reactions: [reaction] }],
      ['COLOR_SWATCH', { color: { space: 'HEX', value: '#12ab34' } } as object],
    ])('%s %j', (elementType, content) => {
      const { run, element, getState } = setUp();
      run(create(elementType), bring(elementType, content));
      undoTwice(run);
      expect(getContent(element('new'))).toMatchObject(content);
      expect(selectUndoNotice(getState())).toBe(UndoNotice.OVERTAKEN);
    });
  });

  it('leaves what somebody else may be writing in', () => {
    const { run, element, getState } = setUp();
    const transactionId = getNewTransactionId();
    run(createNewElement({ ...NEW_NOTE, elementType: 'TASK_LIST', transactionId }));
    run(createNewElement({ id: 'todo', elementType: 'TASK', location: inList('new'), transactionId }));
    run(createNewElement({ ...NEW_NOTE, id: 'talk', elementType: 'COMMENT_THREAD', transactionId }));
    run(byBob(selectElements({ ids: ['new', 'talk'] })), undoAction());
    expect(['new', 'todo', 'talk'].filter((id) => !element(id))).toEqual([]);
    expect(selectUndoNotice(getState())).toBe(UndoNotice.IN_USE);
  });

  const image = { original: 'oak.png' };
  const file = { url: 'oak.pdf', filename: 'oak.pdf' };

  it.each<[string, ElementType, ElementContent, ElementContent]>([
    ['the upload that it was made for', 'IMAGE', { uploadId: 'a' }, { image, file }],
    ['its file, with a picture of that', 'FILE', { uploadId: 'a' }, { image, file }],
    ['the preview of its address', 'LINK', { url: 'https://oak.example' }, { link: { title: 'Oaks' } }],
    ['facts about its picture', 'IMAGE', { image }, { image: { ...image, regular: 'small.png' }, file }],
    ['an emptied text', 'CARD', {}, { textContent: convertSimpleStringToTiptapContent('') }],
  ])('takes along %s', (_name, elementType, content, arrived) => {
    const { run, element, getState } = setUp();
    run(create(elementType, content), change('new', arrived, -1));
    undoTwice(run);
    expect([element('new'), selectUndoNotice(getState())]).toEqual([undefined, null]);
    run(redoAction());
    expect(getContent(element('new'))).toMatchObject(arrived);
  });

  it('takes along what has come with a copy, until somebody changes that', () => {
    const work = (textContent: string) => getHandWork({ elementType: 'CARD', content: { textContent } });
    for (const [textContent, stays] of [
      ['Oak', false],
      ['Elm', true],
    ] as const) {
      const { run, element } = setUp();
      const copied = { id: 'inside', location: inList('new'), meta: { copyMark: getCopyMark('new', work('Oak')) } };
      run(create('COLUMN'), loadTestElements({ ...copied, content: { textContent } }));
      undoTwice(run);
      expect(!!element('new')).toBe(stays);
    }
  });
});

it('takes back its own moves, though the growing text of somebody else has pushed the note on', () => {
  const { run, element } = setUp();
  const getPlace = () => getLocation(element('note'))?.position;
  function pushOn() {
    const from = getLocation(element('note'));
    const location = onCanvas('board', Number(getPlace()?.x), Number(getPlace()?.y) + 1);
    run(byBob({ ...{ moves: [{ id: 'note', from, location, autoPush: true }] }, type: 'ELEMENT_MOVE_MULTI' }));
  }
  run(move('note', onCanvas('board', 8, 8)));
  pushOn();
  run(move('note', onCanvas('board', 20, 20)));
  pushOn();
  const places = [undoAction, undoAction, redoAction, redoAction].map((act) => {
    run(act());
    return getPlace();
  });
  expect(places).toMatchObject([
    { x: 8, y: 9 },
    { x: 1, y: 1 },
    { x: 8, y: 9 },
    { x: 20, y: 21 },
  ]);
});

it('brings back a note that has made way for what is undone, though somebody has locked it there', () => {
  const { run, element } = setUp();
  const makeWay = { moves: [{ id: 'note', location: onCanvas('board', 1, 3), autoPush: true }], silent: true };
  run(change('twin', { width: 20 }, 7), moveElements({ ...makeWay, transactionId: 7 }));
  run(byBob(change('note', { locked: true })), undoAction());
  expect(getLocation(element('note'))?.position?.y).toBe(1);
});

it('moves a note again that had to make way at the place where the undo had put it', () => {
  const { run, element } = setUp();
  const [from, location] = [onCanvas('board', 1, 1), onCanvas('board', 1, 3)];
  const makeWay = { moves: [{ id: 'note', from, location, autoPush: true }], silent: true };
  run(move('note', onCanvas('board', 8, 8)), undoAction());
  run(moveElements({ ...makeWay, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
  const places = [redoAction, undoAction].map((act) => {
    run(act());
    return getLocation(element('note'))?.position;
  });
  expect(places).toMatchObject([
    { x: 8, y: 8 },
    { x: 1, y: 3 },
  ]);
});

it('says so when what was pasted does not come, and takes back nothing else', async () => {
  const { run, element, getState } = setUp();
  vi.useFakeTimers();
  const { promise, resolve } = Promise.withResolvers<void>();
  void beforeStep(promise);
  run(move('note', onCanvas('board', 8, 8)), undoAction());
  await vi.advanceTimersByTimeAsync(5000);
  expect(selectUndoNotice(getState())).toBe(UndoNotice.UNFINISHED);
  resolve();
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  expect(getLocation(element('note'))?.position?.x).toBe(8);
});

it('takes back what came before a paste that never comes, when that is a minute ago', async () => {
  const { run, element } = setUp();
  vi.useFakeTimers();
  void beforeStep(new Promise(noop));
  run(move('note', onCanvas('board', 8, 8)));
  await vi.advanceTimersByTimeAsync(MINUTE);
  run(undoAction());
  vi.useRealTimers();
  expect(getLocation(element('note'))?.position?.x).not.toBe(8);
});

it('takes back what it has written into a synced copy, though that has become a note of its own since', () => {
  const { run, element } = setUp();
  const location = onCanvas('board', 2, 2);
  run(convertToClone({ id: 'twin', originalElementId: 'note' }), change('twin', { textContent: 'Tea' }));
  expect(getTextContent(element('note'))).toBe('Tea');
  run(byBob({ ...{ id: 'note', location }, type: 'ELEMENT_DELETE' }));
  run(loadTestElements({ id: 'twin', elementType: 'CARD', location, content: { textContent: 'Tea' } }), undoAction());
  expect(getTextContent(element('twin'))).toBe('Milk');
  run(redoAction());
  expect(getTextContent(element('twin'))).toBe('Tea');
});

it.each(['note', 'column'])('takes no %s off the board on which somebody else may be writing in it', (id) => {
  const { run, element, getState } = setUp();
  run(loadTestElements({ id: 'inside', location: inList('column') }));
  const usedId = id === 'column' ? 'inside' : id;
  run(move(id, onCanvas('inner')), byBob(selectElements({ ids: [usedId] })), undoAction());
  expect(getLocation(element(id))?.parentId).toBe('inner');
  expect(selectUndoNotice(getState())).toBe(UndoNotice.IN_USE);
});

it('changes no type back under the hands of somebody else', () => {
  const { run, element, getState } = setUp();
  run(setElementType({ id: 'note', elementType: 'DOCUMENT' }), byBob(selectElements({ ids: ['note'] })), undoAction());
  expect(getElementType(element('note'))).toBe('DOCUMENT');
  expect(selectUndoNotice(getState())).toBe(UndoNotice.IN_USE);
});

it('redoes no deletion of what somebody has written in since', () => {
  const { run, element } = setUp();
  run(deleteElement({ id: 'empty' }), undoAction(), byBob(change('empty', { textContent: 'Elm' })), redoAction());
  expect(getTextContent(element('empty'))).toBe('Elm');
});

it('waits with the undo of a copy until its contents are made, and says so', () => {
  const { run, element, getState } = setUp();
  run(createNewElement(NEW_NOTE), duplicationProcessing(['new']), undoAction());
  expect(element('new')).toBeDefined();
  expect(selectUndoNotice(getState())).toBe(UndoNotice.UNFINISHED);
  run(duplicationComplete(['new']), undoAction());
  expect([element('new'), selectUndoNotice(getState())]).toEqual([undefined, null]);
});

it.each([
  ['DUE_DATE', { dueDate: 5 }, 'TOGGLE_DUE_DATE'],
  ['TOGGLE_DUE_DATE', { showDueDate: false }, 'DUE_DATE'],
  ['REACTION', { reactions: ['1F44D'] }, 'TOGGLE_REACTION'],
] as const)('undoes a first %s %j as %s, with its companions', (updateType, changes, expected) => {
  const { run, dispatched } = setUp();
  run(updateElement({ id: 'note', changes, updateType, batchUndoActions: [{ type: 'CARET_BACK' }] }), undoAction());
  expect(dispatched.at(-1)).toMatchObject({
    payload: [{ updates: [{ updateType: expected }] }, { type: 'CARET_BACK' }],
  });
});

it('says that it is undoing until the views have had their turn', () => {
  vi.useFakeTimers();
  const { run, getState } = setUp();
  run(change('note', { color: 'blue' }), undoAction());
  expect(selectIsUndoing(getState())).toBe(true);
  vi.runAllTimers();
  vi.useRealTimers();
  expect(selectIsUndoing(getState())).toBe(false);
});

it('forgets the oldest steps', () => {
  const { run, getState } = setUp();
  for (let width = 1; width <= 501; width++) run(change('note', { width }));
  const undoRedo = getUndoRedoState(getState());
  expect([undoRedo.get('undoStack').size, undoRedo.get('transactions').size]).toEqual([400, 400]);
});
