import { createBatchAction } from '#common/actions/batchActions.ts';
import { getCanvasZoom } from '../../canvas/store/canvasZoomSelector.ts';
import { getCurrentBoardCanvasElementIds } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { measureElementNode } from './measureElementNode.ts';
import { measurementsSet } from './measurementsActions.ts';
import { measurementsRegistry } from './measurementsRegistry.ts';
import { syncedMeasurements } from './syncedMeasurements.ts';

/** Looks the page through once, however many elements are asked for. Of two views of an element the first counts. */
function getElementNodesById() {
  const nodes = [...document.querySelectorAll<HTMLElement>('[data-element-id]')].reverse();
  return new Map(nodes.map((node) => [node.dataset.elementId, node]));
}

/** Measures the drawn ones of the elements now: the measurements store holds the results when the dispatch returns. */
export const forceElementsMeasurements =
  (ids: readonly string[] = []): AppThunk =>
  (_dispatch, getState, { measurementsStore }) => {
    if (!measurementsStore || ids.length === 0) return;

    const state = getState();
    const gridSize = getGridSize(state);
    const zoom = getCanvasZoom(state);
    const nodes = getElementNodesById();

    const actions = ids.flatMap((id) => {
      const node = nodes.get(id);
      const element = getElements(state).get(id);
      // Only a measured view takes its entry away again.
      if (!node || !element || measurementsRegistry.getElementReferenceCount(id) === 0) return [];
      const workspaceSection = syncedMeasurements[id]?.workspaceSection;
      return measurementsSet(id, measureElementNode({ id, element, node, gridSize, zoom, workspaceSection }));
    });
    if (actions.length > 0) measurementsStore.dispatch(createBatchAction({ actions }));
  };

export const forceMeasureAllCanvasElements = (): AppThunk => (dispatch, getState) =>
  dispatch(forceElementsMeasurements(getCurrentBoardCanvasElementIds(getState())));
