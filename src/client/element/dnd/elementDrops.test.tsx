import { afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { DEFAULT_ICON_VIEW_HEIGHT, ELEMENT_DISPLAY_MODES } from '#common/elements/elementConstants.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getElementIds,
  getElementType,
  getLocation,
  getParentId,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { getY } from '#common/maths/geometry/dimensionUtil.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { type CanvasGeometry, getCanvasDropLocation } from '../../canvas/dnd/canvasDropLocation.ts';
import { setSyncedMeasurement } from '../../components/measurementsStore/syncedMeasurements.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { logger } from '../../logger/logger.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { loadTestElements, updateElementAcl } from '../../testing/elementActions.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { undoRedoMiddleware } from '../../utils/undoRedo/middleware/undoRedoMiddleware.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { getSelectedElementIds } from '../selection/selectedElementsSelector.ts';
import { selectElements } from '../selection/selectionActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { canvasDropResultFn, inboxDropResultFn } from './boardDropResults.ts';
import { createElementInView } from './creationDragActions.ts';
import type { DropFn } from './dndTypes.ts';
import { clearDragAndDropStateSingleton } from './dragAndDropStateSingleton.ts';
import { getChildElements, getDraggedElementsThunk, getLineEnds } from './draggedElements.ts';
import { beginDrag } from './dragLifecycleActions.ts';
import { dropResultFn, taskListDropResultFn } from './dropResults.ts';
import { buildElementDragItem } from './elementDragItem.ts';
import { dropElements } from './elementDropActions.ts';
import { getBoundingRectInGridUnits } from './groupRect.ts';
import { buildDropMonitor } from './testing/dropMonitor.ts';

const ORIGIN = { x: 0, y: 0 };

const note = (id: string, x = 0, y = 0, score = 0): Partial<QVElement> => ({
  id,
  location: onCanvas('board', x, y, score),
});
const line = (id: string, from: string, to: string): Partial<QVElement> => ({
  id,
  elementType: 'LINE',
  content: { start: { elementId: from }, end: { elementId: to } },
});

function setUp(stored: Partial<QVElement>[], selectedIds: string[] = []) {
  const start = stateAfter(
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements(
      { id: 'board', elementType: 'BOARD', location: undefined, acl: { ada: PERMISSION_VALUES.OWNER } },
      ...stored,
    ),
    currentBoardIdSet({ boardId: 'board' }),
    selectElements({ ids: selectedIds }),
  );
  const { dispatch, getState } = createAppStore([createThunkMiddleware(), undoRedoMiddleware], start);
  const get = (id: string) => getElements(getState()).get(id) ?? expect.unreachable(`No element ${id}`);
  const getDragged = (id: string) =>
    dispatch(getDraggedElementsThunk({ grabbedElement: get(id), permissions: PERMISSION_VALUES.OWNER }));

  function grab(id: string, grip: Point = ORIGIN) {
    const { item, scaledGrabOffset } = buildElementDragItem(getState(), {
      element: get(id),
      draggedElements: getDragged(id),
      initialClientOffset: grip,
      initialSourceClientOffset: ORIGIN,
    });
    dispatch(beginDrag({ scaledGrabOffset }));
    return function drop<Props>(dropFn: DropFn<Props>, props: Props, pointer: Point = ORIGIN) {
      const result = dropFn(props, buildDropMonitor(item, { getClientOffset: () => pointer }), document.body);
      if (result) dispatch(dropElements(item, result));
    };
  }

  const gridSize = getGridSize(getState());
  const canvas: CanvasGeometry = { boardId: 'board', gridSize, zoomScale: 1, origin: ORIGIN, documentCorner: ORIGIN };
  const position = (id: string) => getLocation(get(id))?.position;
  const listed = (id: string) => getElementIds(getChildElements(getState(), id).sort(sortByScoreProperty));
  return { dispatch, getState, get, getDragged, grab, gridSize, canvas, position, listed };
}

const dropOnCanvas = dropResultFn(getCanvasDropLocation);

beforeAll(initialiseElementTypes);
afterEach(clearDragAndDropStateSingleton);

describe('what a drag carries', () => {
  const stored = [
    note('front', 0, 0, 9),
    note('back', 0, 0, 1),
    note('other'),
    { id: 'locked', content: { locked: true } },
    line('between', 'front', 'back'),
    line('outward', 'front', 'other'),
  ];

  it.each([
    ['the grabbed element alone when it is not selected', 'other', ['front'], ['other']],
    ['the selection back to front, with the lines inside it', 'front', ['front', 'back'], ['back', 'front', 'between']],
    ['no locked element', 'front', ['front', 'locked'], ['front']],
    ['nothing when a locked element is grabbed', 'locked', ['front', 'locked'], []],
    ['a line without what it joins', 'between', [], ['between']],
  ])('%s', (_name, grabbedId, selectedIds, expected) => {
    expect(getElementIds(setUp(stored, selectedIds).getDragged(grabbedId))).toEqual(expected);
  });

  it.each([
    ['the ends of a line', 'between', [], ['front', 'back']],
    ['no ends that are selected', 'between', ['front', 'back'], []],
    ['nothing when more than lines is dragged', 'back', ['back', 'outward'], []],
  ])('and what follows it on the canvas: %s', (_name, grabbedId, selectedIds, expected) => {
    const { getState, getDragged } = setUp(stored, selectedIds);
    const lineEnds = getLineEnds(getState(), getDragged(grabbedId), PERMISSION_VALUES.OWNER);
    expect(getElementIds(lineEnds)).toEqual(expected);
  });
});

describe('a drop on the canvas', () => {
  it.each([0, 0.4, 0.5, 3.5, 7.6])('lands at the grid point nearest to the preview when held %d units in', (units) => {
    const { grab, canvas, gridSize, position } = setUp([note('a', 20, 20), note('b', 7, 31)], ['a', 'b']);
    const at = (x: number, y: number) => ({ x: x * gridSize, y: y * gridSize });

    grab('a', at(units, units))(dropOnCanvas, canvas, at(40.4 + units, 12.6 + units));

    expect([position('a'), position('b')]).toMatchObject([
      { x: 40, y: 13 },
      { x: 27, y: 24 },
    ]);
  });

  it.each([
    [10, 1],
    [12, 4],
  ])('sets %d elements from a list out in %d columns', (count, columns) => {
    const ids = Array.from({ length: count }, (_, index) => `listed${index}`);
    const { grab, canvas, gridSize, position } = setUp(
      ids.map((id, index) => ({ id, location: inList('board', index) })),
      ids,
    );
    // A list draws those that are near the view, and narrower than a canvas does.
    const [width, height] = [30 * gridSize, 4 * gridSize];
    const box = { ...ORIGIN, width, height, top: 0, right: width, bottom: height, left: 0 };
    for (const id of ids.slice(0, 6)) setSyncedMeasurement(id, { id, ...box, originOffset: ORIGIN, rects: [] });
    grab('listed0')(dropOnCanvas, canvas);
    expect(new Set(ids.map((id) => position(id)?.x)).size).toBe(columns);
  });

  it('keeps files from a list apart, which are taller as icons', () => {
    const content = { displayMode: ELEMENT_DISPLAY_MODES.ICON_VIEW };
    const files = ['upper', 'lower'].map((id, index) => ({ id, location: inList('column', index), content }));
    const { grab, canvas, position } = setUp(files, ['upper', 'lower']);
    grab('upper')(dropOnCanvas, canvas);
    expect(getY(position('lower')) - getY(position('upper'))).toBeGreaterThan(DEFAULT_ICON_VIEW_HEIGHT);
  });

  it('leaves notes side by side that are dragged along with a file from a list', () => {
    const file = { id: 'file', location: inList('column'), content: { displayMode: ELEMENT_DISPLAY_MODES.ICON_VIEW } };
    const stored = [file, note('left', 0, 9), note('right', 40, 9)];
    const { grab, canvas, position } = setUp(stored, ['file', 'left', 'right']);
    grab('file')(dropOnCanvas, canvas);
    expect(getY(position('left'))).toBe(getY(position('right')));
  });

  it('reckons with zoom, scroll and the origin', () => {
    const { grab, canvas, gridSize, position } = setUp([note('a')]);
    const geometry = { ...canvas, zoomScale: 0.5, origin: { x: -10, y: -20 }, documentCorner: { x: -300, y: 100 } };

    grab('a', { x: 40, y: 40 })(dropOnCanvas, geometry, { x: -300 + 50 * gridSize + 20, y: 100 + 5 * gridSize + 20 });

    expect(position('a')).toMatchObject({ x: 90, y: -10 });
  });

  it('puts the group in front, stacked as it was', () => {
    const stored = [note('upper', 0, 0, 2), note('lower', 0, 9, 1), note('bystander', 0, 0, 3)];
    const { grab, canvas, listed } = setUp(stored, ['upper', 'lower']);
    grab('upper')(dropOnCanvas, canvas);
    expect(listed('board')).toEqual(['bystander', 'lower', 'upper']);
  });

  it('puts a list around a single to-do, and takes both back in one step', () => {
    const { dispatch, getState, get, grab, canvas, listed } = setUp([
      { id: 'list', elementType: 'TASK_LIST' },
      { id: 'task', elementType: 'TASK', location: inList('list') },
    ]);
    grab('task')(dropOnCanvas, canvas);

    const newListId = getParentId(get('task')) ?? '';
    expect(newListId).not.toBe('list');
    expect([getElementType(get(newListId)), getParentId(get(newListId))]).toEqual(['TASK_LIST', 'board']);

    dispatch(undoAction());
    expect(listed('list')).toEqual(['task']);
    expect(getElements(getState()).has(newListId)).toBe(false);
  });
});

describe('a drop on a closed board', () => {
  const stored = [
    note('a', 20, 10, 2),
    note('b', 10, 20, 1),
    { id: 'line', elementType: 'LINE', location: onCanvas('board', 15, 15) },
    { id: 'inner', elementType: 'BOARD' },
    { id: 'alias', elementType: 'ALIAS', content: { linkTo: 'inner' } },
  ] satisfies Partial<QVElement>[];

  it.each([33, 35, -200])('starts the group at the margin of its canvas, held at %i px', (grip) => {
    const { getState, get, grab, gridSize, position, listed } = setUp(stored, ['a', 'b']);
    grab('a', { x: grip, y: grip })(canvasDropResultFn, { element: get('alias'), gridSize });

    expect(listed('inner')).toEqual(['b', 'a']);
    expect([position('a'), position('b')]).toMatchObject([
      { x: 15, y: 5 },
      { x: 5, y: 15 },
    ]);
    expect(getSelectedElementIds(getState()).size).toBe(0);
  });

  it('fills its inbox from top to bottom, and leaves lines behind', () => {
    const { get, grab, gridSize, listed } = setUp(stored, ['a', 'b', 'line']);
    grab('b')(inboxDropResultFn, { element: get('inner'), gridSize });
    expect(listed('inner')).toEqual(['a', 'b']);
  });

  it('moves nothing without the permission', () => {
    const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});
    const { get, grab, gridSize, listed } = setUp(stored);
    grab('a')(inboxDropResultFn, { element: get('inner'), gridSize, dropPermitted: false });
    expect(listed('inner')).toEqual([]);
    expect(warn).toHaveBeenCalledOnce();
  });
});

it.each([
  ['ATTACHED', ['thread']],
  ['INBOX', []],
] as const)('on a folded column, keeps selected what stays in sight: %s', (section, selected) => {
  const column = { id: 'column', elementType: 'COLUMN', content: { collapsed: true } } as const;
  const { getState, grab } = setUp([column, { id: 'thread', elementType: 'COMMENT_THREAD' }], ['thread']);
  const drop = grab('thread');
  drop(
    dropResultFn(() => ({ parentId: 'column', section })),
    {},
  );
  expect(getSelectedElementIds(getState()).toArray()).toEqual(selected);
});

it('empties lists without headings into the list that they are dropped on', () => {
  const list = (id: string, y: number) => ({ ...note(id, 0, y, -y), elementType: 'TASK_LIST' }) as const;
  const task = (id: string, listId: string, score: number) =>
    ({ id, elementType: 'TASK', location: inList(listId, score) }) as const;
  const stored = [list('upper', 0), list('lower', 20), list('target', 40)];
  const tasks = [task('second', 'upper', 65536), task('first', 'upper', 0), task('third', 'lower', 0)];
  const { dispatch, grab, listed } = setUp([...stored, ...tasks], ['upper', 'lower']);

  grab('lower')(
    taskListDropResultFn(() => buildListLocation({ listId: 'target' })),
    {},
  );
  expect([listed('target'), listed('board')]).toEqual([['first', 'second', 'third'], ['target']]);

  dispatch(undoAction());
  expect([listed('upper'), listed('lower')]).toEqual([['first', 'second'], ['third']]);
});

it.each([
  ['CARD', { left: 10, top: 5, right: 24, bottom: 13 }],
  ['LINE', { left: 10, top: 5, right: 22, bottom: 11 }],
  ['BOARD', { left: 11, top: 6, right: 19, bottom: 14 }],
] as const)('measures the footprint of a %s in grid units', (elementType, expected) => {
  const getMeasurement = () => ({ left: 100, top: 50, width: 138, height: 78 });
  expect(getBoundingRectInGridUnits({ elements: [{ elementType }], getMeasurement, gridSize: 10 })).toEqual(expected);
});

it('lets the keys of a tool make a comment, and no note, for somebody who may only comment', () => {
  const store = createBoardStore();
  store.dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_AND_FEEDBACK } }));
  for (const elementType of ['CARD', 'COMMENT_THREAD'] as const) {
    store.dispatch(createElementInView({ elementType, currentBoardId: 'board', creationSource: 'TOOLBAR' }));
  }
  expect([...getChildElements(store.getState(), 'board')].map(getElementType)).toEqual(['COMMENT_THREAD']);
});
