import { useCallback, useRef, useSyncExternalStore } from 'react';
import { shallowEqual } from 'react-redux';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { LINE_EDGES } from '#common/lines/lineConstants.ts';
import { getEdgeBranch } from '#common/lines/linePropertyUtils.ts';
import { useMeasurementsStore } from '../../components/measurementsStore/MeasurementsProvider.tsx';
import { useAppStore } from '../../store/storeHooks.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getMeasurement } from './utils/elementOutline.ts';
import type { LineSetting } from './utils/lineAims.ts';

/** Draws the view again when an element that the line joins has changed or been measured anew, and for no other. */
export function useLineSetting(line: ImQVElement, gridSize: number): LineSetting {
  const store = useAppStore();
  const measurementsStore = useMeasurementsStore();
  const joined = useRef<{ line?: ImQVElement; elements?: unknown; records: ImQVElement[] }>({ records: [] });
  const seen = useRef<unknown[]>([]);

  const subscribe = useCallback(
    (onChange: () => void) => {
      const stops = [store.subscribe(onChange), measurementsStore.subscribe(onChange)];
      return () => {
        for (const stop of stops) stop();
      };
    },
    [store, measurementsStore],
  );

  useSyncExternalStore(subscribe, () => {
    const elements = getElements(store.getState());
    if (joined.current.line !== line || joined.current.elements !== elements)
      joined.current = { line, elements, records: LINE_EDGES.flatMap((edge) => getEdgeBranch(elements, line, edge)) };

    const { records } = joined.current;
    const inputs = [...records, ...records.map(getMeasurement)];
    if (!shallowEqual(inputs, seen.current)) seen.current = inputs;
    return seen.current;
  });

  return { elements: getElements(store.getState()), gridSize };
}
