import { useLayoutEffect } from 'react';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { useMeasurementsStore } from '../components/measurementsStore/MeasurementsProvider.tsx';
import { getMeasurementsMap } from '../components/measurementsStore/measurementsSelector.ts';
import type { MeasurementsMap } from '../components/measurementsStore/measurementsTypes.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { elementGraphSelector } from '../element/selectors/elementGraphSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { useAppStore } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getGridSize } from '../utils/grid/gridSizeSelector.ts';
import { WORKSPACE_SECTIONS } from '../workspace/workspaceConstants.ts';
import { getCanvasContentRect } from './layout/canvasElementRects.ts';
import { forgetElementSizes, rememberElementSize } from './layout/elementBoxes.ts';
import { growCanvas, initialiseCanvas } from './store/canvasSizeActions.ts';

function rememberSizes(state: RootState, measurements: MeasurementsMap, previous?: MeasurementsMap) {
  const gridSize = getGridSize(state);
  measurements.forEach((box, id) => {
    const element = box === previous?.get(id) ? undefined : getElements(state).get(id);
    if (!element || !isElementOnCanvas(element) || box.get('workspaceSection') !== WORKSPACE_SECTIONS.CANVAS) return;
    // While the code of its view is on its way, an element has no height yet, and is taken to cover what it will.
    if (!box.get('height') && !isLine(element)) return;
    rememberElementSize(element, { width: box.get('width') / gridSize, height: box.get('height') / gridSize });
  });
}

/** Sizes the canvas for the board, and grows it with the content: other people's, and a text that gets longer. */
export function useCanvasSize(boardId: string) {
  const store = useAppStore();
  const measurementsStore = useMeasurementsStore();

  useLayoutEffect(() => {
    store.dispatch(initialiseCanvas(boardId));
    let content = getCanvasContentRect(store.getState());
    let graph = elementGraphSelector(store.getState());
    let measurements: MeasurementsMap | undefined;

    const followContent = () => {
      const state = store.getState();
      if (getCurrentBoardId(state) !== boardId || getCanvasContentRect(state) === content) return;
      content = getCanvasContentRect(state);
      store.dispatch(growCanvas());
    };

    const followMeasurements = () => {
      const previous = measurements;
      measurements = getMeasurementsMap(measurementsStore.getState());
      rememberSizes(store.getState(), measurements, previous);
      followContent();
    };

    const forgetGoneElements = () => {
      const state = store.getState();
      if (elementGraphSelector(state) === graph) return;
      graph = elementGraphSelector(state);
      forgetElementSizes((id) => !isElementOnCanvas(getElements(state).get(id)));
    };

    const unsubscribes = [
      store.subscribe(followContent),
      store.subscribe(forgetGoneElements),
      measurementsStore.subscribe(followMeasurements),
    ];
    return () => {
      for (const unsubscribe of unsubscribes) unsubscribe();
      forgetElementSizes();
    };
  }, [store, measurementsStore, boardId]);
}
