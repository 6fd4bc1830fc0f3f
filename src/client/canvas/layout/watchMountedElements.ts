import { compact, debounce, isEqual } from 'es-toolkit';
import { shallowEqual } from 'react-redux';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isListContainer } from '#common/elements/utils/elementTypeUtils.ts';
import { doesElementConnectTo } from '#common/lines/elementConnectionsUtils.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { afterDrawing } from '../../components/collision/afterDrawing.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { elementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppStore } from '../../store/createAppStore.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getDraggedIds } from '../../utils/dnd/draggingSelector.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { rICThrottle } from '../../utils/rIC.ts';
import { getTiledArea } from '../sketch/sketchTiles.ts';
import { watchPointedNote } from '../sketch/watchPointedNote.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { getVisibleCanvasWindowRectInGridUnits } from '../utils/canvasCoordinates.ts';
import { zoomControllerSingleton } from '../zoom/zoomControllerSingleton.ts';
import { zoomState } from '../zoom/zoomStateSingleton.ts';
import { areasMeet, type ElementBox, getCanvasElementBoxes, type PlaneArea } from './elementBoxes.ts';
import { getLineSpan } from './lineSpan.ts';
import { chooseElementsToMeasure, chooseMountedElements, isCrowded, SKETCHED_BATCH_SIZES } from './mountedElements.ts';
import { playingElementIds } from './playingElements.ts';

/** The rest is long enough for what was mounted to have been measured, and for a scroll not to pay for measuring. */
const REST_MS = 150;

/** In grid units, well inside the margin that is mounted ahead: a scroll pays for one pass in several frames. */
const SCROLL_STRIDE = 16;

type Shown = {
  /** In no particular order. */
  elements: ImQVElement[];
  /** The notes of a zoomed-out board that are not among them. */
  sketches: ElementBox[];
};

/** The given elements and whatever holds them, as far as the board: a card is on the canvas through its column. */
function getIdsWithAncestors(state: RootState, ids: Iterable<string>) {
  const found = new Set(ids);
  for (const id of found) {
    const parentId = getParentId(getElements(state).get(id));
    if (parentId && parentId !== getCurrentBoardId(state)) found.add(parentId);
  }
  return found;
}

/** A drag takes these lines along into the view, though the store has them where they were. */
function getPulledLineIds(state: RootState, boxes: readonly ElementBox[]) {
  const draggedIds = getDraggedIds(state).toSet();
  if (draggedIds.isEmpty()) return [];
  const dragged = {
    has: (id: string) => getElementPathIds(getElements(state), id).some((each) => draggedIds.has(each)),
  };
  return boxes.filter((box) => box.isLine && doesElementConnectTo(dragged, box.element)).map(({ id }) => id);
}

/** The same object for as long as the store holds nothing that changes which elements are mounted. */
const getInputs = createShallowSelector(
  getCanvasElementBoxes,
  getCurrentlyEditingId,
  getDraggedIds,
  getSingleSelectedElementId,
  elementGraphSelector,
  (boxes, editedId, draggedIds, selectedId, graph) => ({
    boxes,
    editedId,
    heldIds: compact([...draggedIds, selectedId]),
    graph,
  }),
);

type Inputs = ReturnType<typeof getInputs>;

const getShownZoom = (state: RootState) => zoomControllerSingleton.current?.getZoom() ?? getCanvasZoom(state);

function getBatchSize(scale: number) {
  if (scale >= 1) return undefined;
  return zoomState.getIsZooming() ? SKETCHED_BATCH_SIZES.zooming : SKETCHED_BATCH_SIZES.atRest;
}

/**
 * Keeps only the elements around the view in the page, however many the board holds.
 * `onChange` is called when the answer of `getShown` changes.
 */
export function createMountedElementsWatcher(store: AppStore, boardId: string, viewport: HTMLElement) {
  const drawn = new WeakSet<ImQVElement>();
  let mounted = new Map<string, ImQVElement>();
  let shown: Shown = { elements: [], sketches: [] };
  let pointedId: string | undefined;
  let view = readView();
  let viewAtLastPass = view;
  let inputs: Inputs | undefined;
  let notify: (() => void) | undefined;
  let isDrawing = false;

  /** Reads the view on the plane, where it stays true when the origin moves. */
  function readView(): PlaneArea {
    const state = store.getState();
    const rect = getVisibleCanvasWindowRectInGridUnits(viewport, getGridSize(state), getShownZoom(state));
    return translate(getCurrentBoardCanvasOrigin(state), rect);
  }

  function update(idsToMeasure: string[] = []) {
    const state = store.getState();
    if (getCurrentBoardId(state) !== boardId) return;

    const previousGraph = inputs?.graph;
    inputs = getInputs(state);
    if (previousGraph && previousGraph !== inputs.graph) outdateChangedLists(inputs, previousGraph);
    viewAtLastPass = view;
    const { scale } = getShownZoom(state);
    const withoutNotes = isCrowded(inputs.boxes, view, scale);
    const { chosen, isComplete } = chooseMountedElements({
      boxes: inputs.boxes,
      view,
      mountedIds: mounted,
      requiredIds: getIdsWithAncestors(state, compact([inputs.editedId, pointedId, ...idsToMeasure])),
      // A lone selection is held: mounted anew, it would pull the view to itself as the scroll comes near.
      heldIds: getIdsWithAncestors(state, [
        ...inputs.heldIds,
        ...getPulledLineIds(state, inputs.boxes),
        ...playingElementIds,
      ]),
      withoutNotes,
      isDrawing,
      batchSize: getBatchSize(scale),
      getLineArea: (line) => getLineSpan(getElements(state), line),
    });
    // A zoom needs no later pass from here: it comes back with its next frame, and when it has been committed.
    if (withoutNotes || zoomState.getIsZooming()) measureAtRest.cancel();
    else if (notify && isComplete) measureAtRest();
    if (notify && !isComplete && !zoomState.getIsZooming()) updateWhenIdle();

    const previous = shown;
    setMounted(chosen);
    setSketches(scale < 1 ? inputs.boxes : []);
    if (shown !== previous) notify?.();
  }

  /** A list that others fill while it is out of the page may have grown into the view: it is measured once more. */
  function outdateChangedLists({ boxes, graph }: Inputs, previousGraph: Inputs['graph']) {
    for (const box of boxes) {
      if (!isListContainer(box.element) || mounted.has(box.id) || isEqual(graph[box.id], previousGraph[box.id]))
        continue;
      box.isMeasured = false;
      drawn.delete(box.element);
    }
  }

  function setMounted(chosen: ElementBox[]) {
    if (chosen.length === mounted.size && chosen.every((box) => mounted.get(box.id) === box.element)) return;
    if (chosen.some((box) => !mounted.has(box.id))) noteDrawing();
    mounted = new Map(chosen.map((box) => [box.id, box.element]));
    shown = { ...shown, elements: [...mounted.values()] };
  }

  function noteDrawing() {
    if (isDrawing) return;
    isDrawing = true;
    // The boxes learn the new sizes a moment after the page has been measured.
    afterDrawing(() => setTimeout(() => (isDrawing = false)));
  }

  function setSketches(boxes: readonly ElementBox[]) {
    const area = getTiledArea(view);
    const sketches = boxes.filter((box) => box.isNote && areasMeet(box, area) && !mounted.has(box.id));
    if (!shallowEqual(sketches, shown.sketches)) shown = { ...shown, sketches };
  }

  const updateWhenIdle = rICThrottle(() => update());

  const measureAtRest = debounce(() => {
    // Some elements never report a size. Having stood in the page this long, they are not tried again.
    for (const element of shown.elements) drawn.add(element);
    const boxes = chooseElementsToMeasure(getCanvasElementBoxes(store.getState()), view, drawn);
    if (boxes.length > 0) update(boxes.map((box) => box.id));
  }, REST_MS);

  function followView() {
    view = readView();
    update();
  }

  const updateAtRest = debounce(() => update(), REST_MS);

  function followScroll() {
    view = readView();
    const moved = Math.max(Math.abs(view.left - viewAtLastPass.left), Math.abs(view.top - viewAtLastPass.top));
    if (moved >= SCROLL_STRIDE) update();
    measureAtRest.cancel();
    updateAtRest();
  }

  function followZoom() {
    followView();
    zoomState.registerZoomEndSubscriber(followView);
  }

  function followPointer(id: string | undefined) {
    if (id === pointedId) return;
    pointedId = id;
    update();
  }

  function followStore() {
    if (getInputs(store.getState()) !== inputs) update();
  }

  function subscribe(onChange: () => void) {
    notify = onChange;
    const unsubscribe = store.subscribe(followStore);
    const sizeObserver = new ResizeObserver(followView);
    sizeObserver.observe(viewport);
    viewport.addEventListener('scroll', followScroll, { passive: true });
    zoomState.registerZoomSubscriber(followZoom);
    const stopWatchingPointer = watchPointedNote(store, viewport, () => shown.sketches, followPointer);

    return () => {
      notify = undefined;
      unsubscribe();
      sizeObserver.disconnect();
      viewport.removeEventListener('scroll', followScroll);
      zoomState.unregisterZoomSubscriber(followZoom);
      stopWatchingPointer();
      updateWhenIdle.cancel();
      updateAtRest.cancel();
      measureAtRest.cancel();
    };
  }

  update();
  return { subscribe, getShown: () => shown, followView };
}
