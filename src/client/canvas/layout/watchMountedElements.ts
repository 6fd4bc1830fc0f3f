import { compact, debounce } from 'es-toolkit';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getDraggedIds } from '../../reducers/draggingSelector.ts';
import type { AppStore } from '../../store/createAppStore.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { rICThrottle } from '../../utils/rIC.ts';
import { getCanvasZoom } from '../store/canvasSelector.ts';
import { getVisibleCanvasWindowRectInGridUnits } from '../utils/canvasCoordinates.ts';
import { getCanvasElementBoxes, type PlaneArea } from './elementBoxes.ts';
import { chooseElementsToMeasure, chooseMountedElements } from './mountedElements.ts';

/** Long enough for what was mounted to have been measured, and for a scroll not to pay for measuring. */
const REST_MS = 150;

/** The given elements and whatever holds them, as far as the board: a card is on the canvas through its column. */
function getIdsWithAncestors(state: RootState, ids: Iterable<string>) {
  const found = new Set(ids);
  for (const id of found) {
    const parentId = getParentId(getElements(state).get(id));
    if (parentId && parentId !== getCurrentBoardId(state)) found.add(parentId);
  }
  return found;
}

/** The same object for as long as the store holds nothing that changes which elements are mounted. */
const getInputs = createShallowSelector(
  getCanvasElementBoxes,
  getCurrentlyEditingId,
  getDraggedIds,
  (boxes, editedId, draggedIds) => ({ boxes, editedId, draggedIds }),
);

/**
 * Keeps only the elements around the view in the page, however many the board holds.
 * `getElements` answers their records, in no particular order, and `onChange` is called when that answer changes.
 */
export function createMountedElementsWatcher(store: AppStore, boardId: string, viewport: HTMLElement) {
  const drawn = new WeakSet<ImQVElement>();
  let mounted = new Map<string, ImQVElement>();
  let elements: ImQVElement[] = [];
  let view = readView();
  let inputs: ReturnType<typeof getInputs> | undefined;
  let notify: (() => void) | undefined;

  /** On the plane, where it stays true when the origin moves. */
  function readView(): PlaneArea {
    const state = store.getState();
    const shown = getVisibleCanvasWindowRectInGridUnits(viewport, getGridSize(state), getCanvasZoom(state));
    return translate(getCurrentBoardCanvasOrigin(state), shown);
  }

  function update(idsToMeasure: string[] = []) {
    const state = store.getState();
    if (getCurrentBoardId(state) !== boardId) return;

    inputs = getInputs(state);
    const { chosen, isComplete } = chooseMountedElements({
      boxes: inputs.boxes,
      view,
      mountedIds: mounted,
      requiredIds: getIdsWithAncestors(state, compact([inputs.editedId, ...idsToMeasure])),
      heldIds: getIdsWithAncestors(state, inputs.draggedIds),
    });
    if (notify) (isComplete ? measureAtRest : updateWhenIdle)();
    if (chosen.length === mounted.size && chosen.every((box) => mounted.get(box.id) === box.element)) return;

    mounted = new Map(chosen.map((box) => [box.id, box.element]));
    elements = [...mounted.values()];
    notify?.();
  }

  const updateWhenIdle = rICThrottle(() => update());

  const measureAtRest = debounce(() => {
    // Some elements never report a size. Having stood in the page this long, they are not tried again.
    for (const element of elements) drawn.add(element);
    const boxes = chooseElementsToMeasure(getCanvasElementBoxes(store.getState()), view, drawn);
    if (boxes.length > 0) update(boxes.map((box) => box.id));
  }, REST_MS);

  function followView() {
    view = readView();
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
    viewport.addEventListener('scroll', followView, { passive: true });

    return () => {
      notify = undefined;
      unsubscribe();
      sizeObserver.disconnect();
      viewport.removeEventListener('scroll', followView);
      updateWhenIdle.cancel();
      measureAtRest.cancel();
    };
  }

  update();
  return { subscribe, getElements: () => elements, followView };
}
