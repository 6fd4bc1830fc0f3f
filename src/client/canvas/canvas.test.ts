import { range } from 'es-toolkit';
import { beforeAll, describe, expect, it } from 'vitest';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { buildElementRecord, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { configureMeasurementsStore } from '../components/measurementsStore/configureMeasurementsStore.ts';
import { measurementsSet } from '../components/measurementsStore/measurementsActions.ts';
import { getElementMeasurements } from '../components/measurementsStore/measurementsSelector.ts';
import { createNewElement } from '../element/actions/elementCreateActions.ts';
import { moveElements } from '../element/actions/elementMoveActions.ts';
import { updateElement } from '../element/actions/elementUpdateActions.ts';
import { registerColorSwatchViews } from '../element/colorSwatch/index.ts';
import { getCurrentBoardCanvasOrigin } from '../element/selectors/currentBoardSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { createAppStore } from '../store/createAppStore.ts';
import { getMiddleware } from '../store/getMiddleware.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { updateElementAcl } from '../testing/elementActions.ts';
import { applyActions, stateAfter } from '../testing/stateAfter.ts';
import { undoAction } from '../utils/undoRedo/undoRedoActions.ts';
import { selectUndoNotice } from '../utils/undoRedo/undoRedoSelector.ts';
import { getElementBox } from './layout/elementBoxes.ts';
import { chooseElementsToMeasure, chooseMountedElements } from './layout/mountedElements.ts';
import { numberInOrder } from './layout/stacking.ts';
import {
  canvasScale,
  resetCanvasZoomState,
  setCanvasSize,
  setCanvasZoomTargetScale,
  setCanvasZoomTransformation,
} from './store/canvasActions.ts';
import { getZoomToFitContentRectThunk } from './store/canvasBoundingRectActions.ts';
import { isScaledSelector } from './store/canvasScaleSelector.ts';
import { initialiseCanvas } from './store/canvasSizeActions.ts';
import { getCanvasSizePojo } from './store/canvasSizeSelector.ts';
import { canvasZoomTargetScaleSelector } from './store/canvasZoomSelector.ts';
import { getScrollAreaSizeAsObject } from './store/scrollAreaSizeSelector.ts';
import { clientPointToCanvasPoint, getVisibleCanvasWindowRectInGridUnits } from './utils/canvasCoordinates.ts';
import { calculateNextCanvasSize } from './utils/canvasSizeUtils.ts';
import { getContentVisibleScrollPosition } from './utils/scrollToContentUtils.ts';
import { NO_TRANSLATION, ZOOM_MODES } from './zoom/zoomConstants.ts';
import { calculateRenderedScrollAreaSize } from './zoom/zoomScrollAreaSizeUtils.ts';

const size = (width: number, height: number) => ({ width, height });
const at = (x: number, y: number) => onCanvas('board', x, y);

// Without a screen a grid unit is 10 pixels. A colour swatch covers 17 by 12 of them.
const swatch = (id: string, x: number, y: number) => ({ id, elementType: 'COLOR_SWATCH', location: at(x, y) }) as const;

beforeAll(registerColorSwatchViews);

describe('the canvas middleware', () => {
  function setUp() {
    const measurementsStore = configureMeasurementsStore();
    const board = createBoardStore(swatch('a', 10, 10), swatch('b', 20, 20)).getState();
    const store = createAppStore(getMiddleware({ thunkArg: { measurementsStore } }), board);
    store.dispatch(initialiseCanvas('board'));
    return {
      ...store,
      measurementsStore,
      move: (x: number, y: number) => store.dispatch(moveElements({ moves: [{ id: 'a', location: at(x, y) }] })),
      create: (x: number, y: number) => store.dispatch(createNewElement(swatch('new', x, y))),
      // As the end of a line is dragged.
      lead: (x: number, y: number) => store.dispatch(updateElement({ id: 'a', changes: {}, location: at(x, y) })),
      origin: () => getCurrentBoardCanvasOrigin(store.getState()),
      positionOf: (id: string) => getPosition(getElements(store.getState()).get(id)),
    };
  }

  it.each([
    ['move', 5, 5, { x: 0, y: 0 }, size(870, 720)],
    ['move', 100, 5, { x: 0, y: 0 }, size(1670, 720)],
    ['move', -7, -3, { x: -7, y: -3 }, size(940, 750)],
    ['create', -7, 100, { x: -7, y: 0 }, size(940, 1520)],
    ['lead', -7, -3, { x: -7, y: -3 }, size(940, 750)],
  ] as const)('makes room for a %s to (%d, %d)', (change, x, y, origin, canvasSize) => {
    const canvas = setUp();
    canvas[change](x, y);
    expect([canvas.origin(), getCanvasSizePojo(canvas.getState())]).toEqual([origin, canvasSize]);
  });

  it('takes back the move and the origin in one undo', () => {
    const { move, dispatch, origin, positionOf } = setUp();
    move(-7, -3);
    dispatch(undoAction());
    expect([origin(), positionOf('a')]).toMatchObject([NO_TRANSLATION, { x: 10, y: 10 }]);
  });

  it('lets somebody who may only comment take back a comment, and not the room for it', () => {
    const { dispatch, getState, origin } = setUp();
    dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_AND_FEEDBACK } }));
    dispatch(createNewElement({ id: 'thread', elementType: 'COMMENT_THREAD', location: at(-7, 5) }));
    dispatch(undoAction());
    expect([getElements(getState()).has('thread'), selectUndoNotice(getState())]).toEqual([false, null]);
    expect(origin()).toEqual({ x: -7, y: 0 });
  });

  it('leaves in an undo the room in which somebody else has put something since', () => {
    const { move, dispatch, origin } = setUp();
    move(-7, -3);
    dispatch({ type: ELEMENT_MOVE_MULTI, moves: [{ id: 'b', location: at(-4, 5) }], remote: true });
    dispatch(undoAction());
    expect(origin()).toEqual({ x: -4, y: 0 });
  });

  it.each([
    ['create', 0, -501, 'Try creating the content towards the bottom right'],
    ['move', -501, 0, 'Try moving the content towards the bottom right'],
    ['move', 10_001, 0, undefined],
  ] as const)('refuses a %s to (%d, %d) and says so', (change, x, y, tip) => {
    const canvas = setUp();
    const before = getElements(canvas.getState());
    expect(() => canvas[change](x, y)).toThrow(expect.objectContaining({ code: 'CANVAS_SIZE', tip }));
    expect(getElements(canvas.getState())).toBe(before);
    expect(JSON.stringify(canvas.getState().get('app').get('modal'))).toContain("The canvas can't grow this far");
  });

  it("neither refuses nor answers somebody else's move, in a batch either", () => {
    const { dispatch, origin, positionOf } = setUp();
    const move = { type: ELEMENT_MOVE_MULTI, moves: [{ id: 'a', location: at(-600, 0) }] };
    dispatch(createBatchAction({ actions: [move], remote: true }));
    expect([origin(), positionOf('a')]).toMatchObject([NO_TRANSLATION, { x: -600 }]);
  });

  it.each([
    ['board', 200],
    ['b', 100],
  ])('shifts the measurements only with the origin of the current board: %s', (id, left) => {
    const { dispatch, measurementsStore } = setUp();
    const rect = asRect({ x: 100, y: 100, ...size(170, 120) });
    const measurement = { ...rect, id: 'a', workspaceSection: 'CANVAS', originOffset: NO_TRANSLATION } as const;
    measurementsStore.dispatch(
      createBatchAction({ actions: [measurementsSet('a', { ...measurement, rects: [rect] })] }),
    );

    dispatch({ ...updateElement({ id, changes: { canvasOrigin: { x: -10, y: 0 } } }), remote: true });
    const shifted = getElementMeasurements(measurementsStore.getState(), { id: 'a' });
    expect(shifted?.toJS()).toMatchObject({ left, top: 100, rects: [{ left }] });
  });
});

describe('the canvas state', () => {
  it('keeps the scroll area until the zoom is reset', () => {
    const state = stateAfter(
      setCanvasZoomTargetScale(0.5),
      setCanvasZoomTransformation({ scale: 0.5, translation: NO_TRANSLATION, scrollAreaSize: size(5, 6) }),
      setCanvasSize({ canvasSize: size(1, 2) }),
    );
    expect([getScrollAreaSizeAsObject(state), canvasZoomTargetScaleSelector(state)]).toEqual([size(5, 6), undefined]);
    expect(getScrollAreaSizeAsObject(applyActions(state, resetCanvasZoomState()))).toBeNull();
  });

  it('leaves the overview when the user goes to a board', () => {
    const scaled = stateAfter(canvasScale());
    expect([scaled, applyActions(scaled, { type: USER_NAVIGATE })].map(isScaledSelector)).toEqual([true, false]);
  });
});

describe('sizes and coordinates under a zoom', () => {
  it.each([
    [1, 900, size(1400, 1100)],
    [0.5, 900, size(1000, 800)],
    [0.5, 1200, size(1250, 800)],
  ])('at scale %d grows the canvas for content up to %d', (scale, right, expected) => {
    expect(calculateNextCanvasSize(size(1000, 800), { right, bottom: 700 }, 10, scale, platformSingleton)).toEqual(
      expected,
    );
  });

  it.each([
    ['follows the canvas', 2, null, null, size(4010, 2000)],
    ['follows the elements when zoomed out', 0.5, null, null, size(410, 450)],
    ['is never smaller than the stored one', 0.5, null, size(500, 100), size(500, 450)],
    ['is the stored one when fitted', 0.5, ZOOM_MODES.ZOOM_TO_FIT, size(500, 100), size(500, 100)],
  ])('the scroll area %s', (_name, scale, zoomMode, savedScrollAreaSize, expected) => {
    const inputs = {
      canvasSize: size(2000, 1000),
      canvasElementsBoundingRect: asRect({ x: 100, y: 400, ...size(600, 200) }),
    };
    const zoom = { scale, translation: { x: 10, y: 0 } };
    expect(calculateRenderedScrollAreaSize({ ...inputs, zoom, zoomMode, savedScrollAreaSize })).toEqual(expected);
  });

  it.each([
    ['a little air', 30, { x: 60, y: 160, ...size(350, 300) }],
    ['as much space behind it as before it', 210, { x: 0, y: 0, ...size(1000, 2420) }],
  ])('a zoom to fit gives the content %s', (_name, y, expected) => {
    const { dispatch } = createBoardStore(swatch('a', 10, 20), swatch('b', 20, y));
    const viewport = { offsetWidth: 1000, offsetHeight: 800 } as HTMLElement;
    expect(dispatch(getZoomToFitContentRectThunk(viewport))).toMatchObject(expected);
  });

  it('undoes the place of the viewport, the scroll and the zoom', () => {
    const viewport = {
      ...{ scrollLeft: 300, scrollTop: 0, clientWidth: 800, clientHeight: 600 },
      getBoundingClientRect: () => asRect({ x: 70, y: 50, ...size(800, 600) }),
    } as HTMLElement;
    const zoom = { scale: 2, translation: { x: 100, y: 40 } };
    expect(clientPointToCanvasPoint(viewport, { x: 170, y: 250 }, zoom)).toEqual({ x: 150, y: 80 });
    expect(getVisibleCanvasWindowRectInGridUnits(viewport, 10, zoom)).toMatchObject({ x: 10, y: -2, ...size(40, 30) });
  });
});

describe('coming back to a board', () => {
  it.each([
    ['keeps a place that shows something', [200, 200], { scrollLeft: 190, scrollTop: 195.5 }, { x: 1900, y: 1955 }],
    [
      'allows for an origin that has moved meanwhile',
      [200, 200],
      { scrollLeft: 190, scrollTop: 195, canvasOrigin: { x: -10, y: 0 } },
      { x: 1800, y: 1950 },
    ],
    ['centres the first element when nothing would be seen', [200, 200], undefined, { x: 1585, y: 1585 }],
    ['stays where only an edge was left in view', [95, 10], { scrollLeft: 0, scrollTop: 0 }, { x: 0, y: 0 }],
    ['does not begin where only an edge is in view', [95, 10], undefined, { x: 920, y: 70 }],
    ['begins at the corner when an element can be seen from there', [85, 10], undefined, { x: 0, y: 0 }],
    ['goes to the corner of one that has no room above it', [200, 10], undefined, { x: 1970, y: 70 }],
  ] as const)('%s', (_name, [x, y], saved, expected) => {
    const state = createBoardStore(swatch('far', 900, 900), swatch('a', x, y)).getState();
    expect(getContentVisibleScrollPosition(state, saved, size(1000, 800))).toEqual(expected);
  });
});

it('comes back to a place far down a column that is not measured yet', () => {
  const cards = range(50).map((index) => ({ ...swatch(`card${index}`, 0, 0), location: inList('column', index) }));
  const column = { id: 'column', elementType: 'COLUMN', location: at(10, 10) } as const;
  const state = createBoardStore(column, ...cards).getState();
  const comeBack = (scrollTop: number) =>
    getContentVisibleScrollPosition(state, { scrollLeft: 0, scrollTop }, size(1000, 800)).y;
  expect([comeBack(500), comeBack(5000)]).toEqual([5000, 70]);
});

describe('which elements are in the page', () => {
  const view = { left: 0, top: 1000, right: 100, bottom: 1060 };
  const box = (id: string, x: number, y: number) => getElementBox(buildElementRecord(swatch(id, x, y)));
  const idsOf = (boxes: { id: string }[]) => boxes.map(({ id }) => id).toSorted();

  it.each([
    ['in view', 50, {}, true],
    ['nearby', 130, {}, true],
    ['further off', 150, {}, false],
    ['further off, but mounted', 150, { mountedIds: new Set('a') }, true],
    ['far off, though mounted', 900, { mountedIds: new Set('a') }, false],
    ['far off and edited', 900, { requiredIds: new Set('a') }, true],
    ['far off and dragged from here', 900, { mountedIds: new Set('a'), heldIds: new Set('a') }, true],
    ['far off and only dragged along', 900, { heldIds: new Set('a') }, false],
  ])('an element %s', (_name, x, situation, isMounted) => {
    const { chosen } = chooseMountedElements({ boxes: [box('a', x, 1000)], view, mountedIds: new Set(), ...situation });
    expect(chosen.length === 1).toBe(isMounted);
  });

  it('mounts all that are in view at once, and of the nearby ones the nearest few', () => {
    const boxes = range(10).flatMap((index) => [
      box(`in${index}`, index, 1000),
      box(`near${index}`, 130 - index, 1000),
    ]);
    const { chosen, isComplete } = chooseMountedElements({ boxes, view, mountedIds: new Set() });
    expect(idsOf(chosen)).toEqual([
      ...range(10).map((index) => `in${index}`),
      ...range(2, 10).map((index) => `near${index}`),
    ]);
    expect(isComplete).toBe(false);
  });

  it('measures what may hang into the view from above, once', () => {
    const known = box('known', 0, 0);
    const boxes = [known, box('above', 0, 0), box('beside', 300, 0), box('below', 0, 2000)];
    expect(idsOf(chooseElementsToMeasure(boxes, view, new WeakSet([known.element])))).toEqual(['above']);
  });
});

describe('stacking', () => {
  it('changes no index for elements that come or go', () => {
    const held = numberInOrder(['a', 'b', 'c'], new Map());
    const indexes = numberInOrder(['new', 'a', 'between', 'c', 'last'], held);
    expect([indexes.get('a'), indexes.get('c')]).toEqual([held.get('a'), held.get('c')]);
  });

  it.each([0, 1, Infinity])('stays in order while elements keep arriving at place %d', (place) => {
    let ids = ['a', 'b'];
    let indexes = numberInOrder(ids, new Map());
    for (const count of range(80)) {
      ids = ids.toSpliced(place, 0, `new${count}`);
      indexes = numberInOrder(ids, indexes);
      const numbers = ids.map((id) => indexes.get(id) ?? Number.NaN);
      expect(numbers).toEqual([...new Set(numbers)].sort((a, b) => a - b));
    }
  });
});
