import { describe, expect, it } from 'vitest';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { LineEdge, QVElement } from '#common/elements/elementModel.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getPosition, getSection } from '#common/elements/utils/elementPropertyUtils.ts';
import { LINE_EDGES } from '#common/lines/lineConstants.ts';
import { getLineControl, getLineEdge, getLineWeight } from '#common/lines/linePropertyUtils.ts';
import { getDistance, getPoint, round } from '#common/maths/geometry/point.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { getCanvasContentArea, getCanvasElementBoxes, rememberElementSize } from '../../canvas/layout/elementBoxes.ts';
import { getLineSpan } from '../../canvas/layout/lineSpan.ts';
import { chooseMountedElements } from '../../canvas/layout/mountedElements.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { saveCheckMiddleware } from '../../utils/socket/saveCheck.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { connectElementsWithLines } from '../../workspace/toolbar/components/selectionTools/lineTools/connectElementsWithLines.ts';
import { createDuplicates } from '../actions/elementCopyActions.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../actions/elementTrashActions.ts';
import { getLinesBetween } from '../dnd/draggedElements.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { type EdgeDrag, getDraggedControl, getDraggedEdge } from './drag/draggedEdge.ts';
import { saveLineLabel, updateLineEdge } from './lineActions.ts';
import { lineConnectionMiddleware } from './lineConnectionMiddleware.ts';
import { drawnLineEnds } from './utils/drawnLineEnds.ts';
import { getLineAims } from './utils/lineAims.ts';
import { toStoredPoint } from './utils/lineEdgeUtils.ts';
import { getLinePoints } from './utils/lineGeometry.ts';
import { getEndpointSnappedToAngle, snapIfCloseToRightAngle } from './utils/lineSnapAngleUtil.ts';

const gridSize = 10;

const note = (id: string, x: number, y: number) => ({ id, location: onCanvas('board', x, y) });

const line = (start: LineEdge, end: LineEdge, content = {}): Partial<QVElement> => ({
  id: 'line',
  elementType: 'LINE',
  location: onCanvas('board', 10, 10),
  content: { start, end, ...content },
});

const AT_A = { elementId: 'a', snapped: true };
const AT_B = { elementId: 'b', snapped: true };

/** Every element is 10 by 10. The notes "a" and "b" stand side by side, "a" at the line's own position. */
function createScene(...elements: Partial<QVElement>[]) {
  const store = createBoardStore(note('a', 10, 10), note('b', 50, 10), ...elements);
  for (const box of getCanvasElementBoxes(store.getState()))
    rememberElementSize(box.element, { width: 10, height: 10 });

  const getSetting = () => ({ elements: getElements(store.getState()), gridSize });
  const getLine = () => store.element('line') ?? expect.unreachable();
  return {
    ...store,
    getSetting,
    getLine,
    move: (id: string, location = onCanvas('board', 0, 0)) =>
      store.dispatch(moveElements({ moves: [{ id, location }] })),
    dragEnd: (drag: Omit<EdgeDrag, 'line' | 'edge'>) =>
      getDraggedEdge({ line: getLine(), edge: 'end', ...drag }, getSetting()),
    getPoints(control?: { x: number; y: number }) {
      const { start, end, controlPoint } = getLinePoints(getLineAims(getLine(), getSetting()), control, gridSize);
      return { start: round(start), end: round(end), controlPoint: round(controlPoint) };
    },
  };
}

it.each([
  [1, 1],
  [1e300, 4],
  ['oak', 2],
])('draws a line of the weight %j with %i', (lineWeight, drawn) => {
  expect(getLineWeight({ content: { lineWeight } })).toBe(drawn);
});

describe('the course of a line', () => {
  it.each([
    ['stops short of both elements', 50, 106, 394],
    ['touches neighbours that leave no room for a gap', 21, 100, 110],
    ['runs over elements that overlap', 15, 50, 100],
  ])('%s', (_name, xOfB, startX, endX) => {
    const scene = createScene(line(AT_A, AT_B));
    scene.move('b', onCanvas('board', xOfB, 10));
    expect(scene.getPoints()).toMatchObject({ start: { x: startX, y: 50 }, end: { x: endX, y: 50 } });
  });

  it('ends at the column for a card that is not drawn, and at the stored point for one that is gone', () => {
    const column = { id: 'column', elementType: 'COLUMN', location: onCanvas('board', 10, 40) } as const;
    const scene = createScene(
      column,
      { id: 'c', location: inList('column') },
      line({ elementId: 'gone', x: 5, y: 2 }, { elementId: 'c' }),
    );
    expect(scene.getPoints()).toMatchObject({ start: { x: 50, y: 20 }, end: { x: 50, y: 294 } });
  });

  it('bends through the dragged point, turns with its ends, and is straight again near its course', () => {
    const scene = createScene(line(AT_A, AT_B));
    const bendAt = (x: number, y: number) => getDraggedControl(scene.getLine(), getPoint(x, y), scene.getSetting());
    const control = bendAt(200, 150) ?? undefined;
    expect(scene.getPoints(control).controlPoint).toEqual({ x: 200, y: 150 });
    expect(bendAt(200, 54)).toBeNull();

    scene.move('b', onCanvas('board', 10, 50));
    expect(scene.getPoints(control).controlPoint).toEqual({ x: -50, y: 200 });
  });

  it('is on the page while it crosses the view, though neither of its ends is', () => {
    const scene = createScene(note('far', 900, 10), line(AT_A, { elementId: 'far' }));
    const getMountedIds = (top: number) =>
      chooseMountedElements({
        boxes: getCanvasElementBoxes(scene.getState()),
        view: { left: 400, right: 500, top, bottom: top + 80 },
        mountedIds: new Set(),
        getLineArea: (each) => getLineSpan(scene.getSetting().elements, each),
      }).chosen.map(({ id }) => id);

    expect(getMountedIds(0)).toEqual(['line']);
    expect(getMountedIds(300)).toEqual([]);

    scene.move('far', onCanvas('board', 900, 600));
    expect(getMountedIds(300)).toEqual(['line']);
  });

  it.each([0, { toString: 1 }])('makes the canvas reach its free end, also where %j is stored for a number', (x) => {
    const scene = createScene(line({ ...AT_A, x: 900, y: 0 }, { x: x as number, y: 300 }));
    expect(getCanvasContentArea(scene.getState())).toMatchObject({ right: 60, bottom: 310 });
  });
});

describe('a dragged edge', () => {
  it.each([
    [
      { x: 10, y: -9 },
      { x: 10, y: -10 },
    ],
    [
      { x: -3, y: 8 },
      { x: 0, y: 8 },
    ],
    [
      { x: -10, y: -9 },
      { x: -10, y: -10 },
    ],
    [
      { x: -10, y: 2 },
      { x: -10, y: 0 },
    ],
  ])('at %j snaps to %j under Shift', (flexiblePoint, expected) => {
    expect(getEndpointSnappedToAngle({ staticPoint: getPoint(0, 0), flexiblePoint })).toEqual(expected);
  });

  it.each([
    [
      { x: 200, y: 5 },
      { x: 200, y: 0 },
    ],
    [
      { x: 100, y: 5 },
      { x: 100, y: 5 },
    ],
    [
      { x: 4, y: -300 },
      { x: 0, y: -300 },
    ],
  ])('at %j comes to lie at %j', (flexiblePoint, expected) => {
    expect(snapIfCloseToRightAngle({ staticPoint: getPoint(0, 0), flexiblePoint, gridSize })).toEqual(expected);
  });

  it('is rounded to hundredths by its decimal value', () => {
    expect(toStoredPoint(getPoint(10.05, -10.05), gridSize)).toEqual({ x: 1.01, y: -1 });
  });

  it('is free on the canvas, attached on an element, and refused where the other end is', () => {
    const { dragEnd } = createScene(line(AT_A, AT_B));
    const point = getPoint(123.456, 300);

    expect(dragEnd({ point })).toEqual({ newPosition: { x: 12.35, y: 30, snapped: false } });
    expect(dragEnd({ point, hoveredElementId: 'b' })).toEqual({ newPosition: { ...AT_B, x: 45, y: 5 } });
    expect(dragEnd({ point, hoveredElementId: 'a' }).ignore).toBe(true);
  });

  it('stays on its spot inside an element that moves, once it is pinned', () => {
    const scene = createScene(line(AT_A, { x: 0, y: 30 }));
    const { newPosition } = scene.dragEnd({
      point: getPoint(420, 80),
      hoveredElementId: 'b',
      isConnectInsideMode: true,
    });
    scene.dispatch(updateLineEdge({ element: scene.getLine(), edge: 'end', newPosition }));
    const before = scene.getPoints().end;

    scene.move('b', onCanvas('board', 53, 30));
    expect(getPosition(scene.getLine())).toMatchObject({ x: 15, y: 15 });
    expect([before, scene.getPoints().end]).toEqual([getPoint(370, 30), getPoint(400, 230)]);
  });

  it.each([
    ['moves the position to the top left', { x: -5, y: 20 }, { x: 5, y: 10 }, { x: 0, y: 20 }, { x: 22, y: 0 }],
    ['keeps the shortest length', { x: 18, y: 1 }, { x: 27, y: 10 }, { x: 3, y: 3 }, { x: 0, y: 0 }],
    ['never falls on the other edge', { x: 17, y: 0 }, { x: 27, y: 10 }, { x: 4, y: 0 }, { x: 0, y: 0 }],
  ])('%s, in one undo step', (_name, newPosition, position, start, end) => {
    const scene = createScene(line({ x: 0, y: 17 }, { x: 17, y: 0 }));
    const original = scene.getLine();

    scene.dispatch(updateLineEdge({ element: original, edge: 'start', newPosition }));
    expect(getPosition(scene.getLine())).toMatchObject(position);
    expect(getContent(scene.getLine())).toEqual({ start, end });

    scene.dispatch(undoAction());
    expect([getPosition(scene.getLine()), getContent(scene.getLine())]).toEqual([
      getPosition(original),
      getContent(original),
    ]);
  });
});

describe('an element at the end of a line', () => {
  type Scene = ReturnType<typeof createScene>;
  const trash = (...elementIds: string[]) => moveElementsToTrash({ currentBoardId: 'board', elementIds });
  const others = [
    { id: 'other', elementType: 'BOARD', location: onCanvas('board', 90, 90) },
    { id: 'column', elementType: 'COLUMN', location: onCanvas('board', 90, 40) },
  ] as const;

  it.each<[string, (scene: Scene) => void]>([
    ['is deleted', (scene) => scene.dispatch(trash('b'))],
    ['goes to another board', (scene) => scene.move('b', onCanvas('other', 5, 5))],
    ['goes to the unsorted notes', (scene) => scene.move('b', inList('board'))],
  ])('leaves a free end behind when it %s, and one undo joins them again', (_name, takeAway) => {
    const scene = createScene(...others, line(AT_A, AT_B));
    takeAway(scene);
    expect(getContent(scene.getLine())).toEqual({ start: AT_A, end: { x: 45, y: 5, snapped: false } });

    scene.dispatch(undoAction());
    expect(getLineEdge(scene.getLine(), 'end')).toEqual(AT_B);
    expect(getSection(scene.element('b'))).toBe('CANVAS');
  });

  it.each(['a', 'b'])('leaves a curve on its course when "%s" is deleted', (id) => {
    const scene = createScene(line(AT_A, AT_B, { control: { x: 3, y: 20 } }));
    const draw = () =>
      getLinePoints(getLineAims(scene.getLine(), scene.getSetting()), getLineControl(scene.getLine()), gridSize);
    const { start, end, bezier, getFreedControl } = draw();
    const ends = { start: toStoredPoint(start, gridSize), end: toStoredPoint(end, gridSize) };
    drawnLineEnds.set('line', { ...ends, getFreedControl });

    scene.dispatch(trash(id));
    drawnLineEnds.clear();
    for (const t of [0, 0.3, 1]) expect(getDistance(draw().bezier.getPointAt(t), bezier.getPointAt(t))).toBeLessThan(1);
  });

  it('keeps its line inside a column, until that column goes', () => {
    const scene = createScene(...others, line(AT_A, AT_B));
    scene.move('b', inList('column'));
    expect(getLineEdge(scene.getLine(), 'end')).toEqual(AT_B);

    scene.dispatch(trash('column'));
    expect(getLineEdge(scene.getLine(), 'end').elementId).toBeUndefined();
  });

  it('keeps its line when both go to another board together', () => {
    const scene = createScene(...others, line(AT_A, AT_B));
    scene.dispatch(moveElements({ moves: ['b', 'line'].map((id) => ({ id, location: onCanvas('other', 5, 5) })) }));
    expect(getSection(scene.getLine())).toBe('CANVAS');
    expect(getContent(scene.getLine())).toEqual({ start: { x: 5, y: 5, snapped: false }, end: AT_B });
  });

  it('takes the line along into the trash when it was the last one', () => {
    const scene = createScene(line(AT_A, AT_B));
    scene.dispatch(trash('a', 'b'));
    expect(getSection(scene.getLine())).toBe('TRASH');

    scene.dispatch(undoAction());
    expect([getSection(scene.getLine()), getContent(scene.getLine())]).toEqual(['CANVAS', { start: AT_A, end: AT_B }]);
  });

  it('is deleted together with its line, which the service still finds in its place', () => {
    const scene = createScene(line(AT_A, AT_B), { ...note('b', 50, 10), content: { textContent: toText('Oak') } });
    scene.dispatch(trash('a', 'b', 'line'));
    const isOfLine = (action: object) => /"id":"line"/.test(JSON.stringify(action));
    expect(scene.dispatched.flatMap(flattenBatch).filter(isOfLine)).toMatchObject([{ type: 'ELEMENT_DELETE' }]);

    scene.dispatch(undoAction());
    expect(getContent(scene.getLine())).toMatchObject({ start: AT_A, end: AT_B });
  });

  it.each([
    ['is trashed here while somebody draws it', true],
    ['is trashed by somebody while it is drawn here', false],
  ])('does not keep its line when it %s', (_name, isTrashedHere) => {
    const middlewares = [createThunkMiddleware(), lineConnectionMiddleware, saveCheckMiddleware];
    const { dispatch, getState } = createAppStore(middlewares, createScene().getState());
    const location = onCanvas('board', 10, 10);
    const content = { start: AT_A, end: AT_B };
    const draw = { type: 'ELEMENT_CREATE', id: 'line', elementType: 'LINE', location, content };
    const moves = ['a', 'b'].map((id) => ({
      id,
      location: buildTrashLocation({ currentBoardId: 'board', addedDate: 1 }),
    }));
    const remove = { type: 'ELEMENT_MOVE_MULTI', moves };

    dispatch({ ...(isTrashedHere ? remove : draw), sync: true });
    dispatch({ ...(isTrashedHere ? draw : remove), remote: true });
    expect(getSection(getElements(getState()).get('line'))).toBe('TRASH');
  });
});

it.each([
  ['an emptied label is switched off and keeps its text', true, '\n', { lineLabelEnabled: false, lineLabel: 'old' }],
  ['the old text switches a label on again', false, 'old', { lineLabelEnabled: true, lineLabel: 'old' }],
])('%s', (_name, lineLabelEnabled, text, expected) => {
  const scene = createScene(line(AT_A, AT_B, { lineLabelEnabled, lineLabel: 'old' }));
  scene.dispatch(saveLineLabel('line', text));
  expect(getContent(scene.getLine())).toMatchObject(expected);
});

it.each([
  ['alone is free', [], 'board', [undefined, undefined]],
  ['with both elements joins their copies', ['a', 'b'], 'board', ['new-a', 'new-b']],
  ['with one element leads from its copy to the other', ['a'], 'board', ['new-a', 'b']],
  ['on another board lets go of what stayed behind', ['a'], 'other', ['new-a', undefined]],
])('a copy of a line %s', (_name, ids, parentId, expected) => {
  const scene = createScene({ id: 'other', elementType: 'BOARD' }, line(AT_A, AT_B));
  const toRequest = (id: string) => ({
    originalElementId: id,
    newElementId: `new-${id}`,
    newElementLocation: onCanvas(parentId),
  });
  scene.dispatch(createDuplicates([...ids, 'line'].map(toRequest)));
  expect(LINE_EDGES.map((edge) => getLineEdge(scene.element('new-line'), edge).elementId)).toEqual(expected);
});

it('connects near neighbours, leaves out a pair that has its line, and undoes as one', () => {
  const scene = createScene(note('c', 90, 10), note('d', 90, 30), line(AT_B, AT_A));
  const getPairs = () =>
    getCanvasElementBoxes(scene.getState())
      .filter(({ isLine }) => isLine)
      .map(({ element }) => `${getLineEdge(element, 'start').elementId}${getLineEdge(element, 'end').elementId}`)
      .sort();

  scene.dispatch(connectElementsWithLines(['d', 'a', 'line', 'b', 'c']));
  expect(getPairs()).toEqual(['ba', 'bc', 'dc']);
  scene.dispatch(undoAction());
  expect(getPairs()).toEqual(['ba']);
});

it('takes a line to a card along with the column, and joins its copy to the card that the service will make', () => {
  const column = { id: 'column', elementType: 'COLUMN', location: onCanvas('board', 10, 40) } as const;
  const scene = createScene(column, { id: 'card', location: inList('column', 0) }, line({ elementId: 'card' }, AT_B));
  expect(getLinesBetween(scene.getState(), new Set(['column', 'b']))).toEqual([scene.getLine()]);

  const requests = ['column', 'line'].map((id) => ({ originalElementId: id, newElementLocation: onCanvas('board') }));
  const [columnCopy, lineCopy] = scene.dispatch(createDuplicates(requests));
  const { elementId } = getLineEdge(scene.element(lineCopy.newElementId), 'start');
  expect(columnCopy.descendants).toEqual([{ originalElementId: 'card', newElementId: elementId }]);
  expect(elementId).not.toBe('card');
});

it('is found by its label only while that is switched on', () => {
  const getTexts = (lineLabelEnabled: boolean) =>
    getSearchableTexts(line(AT_A, AT_B, { lineLabelEnabled, lineLabel: 'shade' }));
  expect([true, false].map(getTexts)).toEqual([['shade'], []]);
});
