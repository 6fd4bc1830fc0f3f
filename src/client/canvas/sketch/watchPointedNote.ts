import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { reverseScale, translate } from '#common/maths/geometry/point.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import type { AppStore } from '../../store/createAppStore.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { isOnEmptyCanvas } from '../canvasNodes.ts';
import { areasMeet, type ElementBox } from '../layout/elementBoxes.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { clientPointToCanvasPoint } from '../utils/canvasCoordinates.ts';
import { zoomState } from '../zoom/zoomStateSingleton.ts';

/**
 * A sketch takes no click and no drag, so the note under the pointer has to be put in the page before either comes.
 * Answers the function that stops watching.
 */
export function watchPointedNote(
  store: AppStore,
  viewport: HTMLElement,
  getSketches: () => readonly ElementBox[],
  onPoint: (id: string | undefined) => void,
) {
  function handlePointer(event: PointerEvent) {
    const isBusy = zoomState.getIsZooming() || (event.type === 'pointermove' && event.buttons !== 0);
    if (isBusy || getSketches().length === 0 || !isOnEmptyCanvas(event)) return;

    const state = store.getState();
    const onDocument = clientPointToCanvasPoint(viewport, getClientPoint(event), getCanvasZoom(state));
    const { x, y } = translate(getCurrentBoardCanvasOrigin(state), reverseScale(getGridSize(state), onDocument));
    const point = { left: x, right: x, top: y, bottom: y };
    const hits = getSketches().filter((box) => areasMeet(box, point));
    onPoint(hits.sort((a, b) => canvasElementSorter(a.element, b.element)).at(-1)?.id);
  }

  const listeners = new AbortController();
  // Presses count too, because a finger arrives without having moved.
  for (const type of ['pointermove', 'pointerdown'] as const) {
    viewport.addEventListener(type, handlePointer, { passive: true, signal: listeners.signal });
  }
  return () => listeners.abort();
}
