import type { ImQVElement } from '#common/elements/elementModel.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { getElementBox } from '../canvas/layout/elementBoxes.ts';
import { syncedMeasurements } from '../components/measurementsStore/syncedMeasurements.ts';

/** The pixels that an element takes, drawn or not: as measured now, else as last measured, else estimated. */
export function getElementSize(element: ImQVElement, gridSize: number): Size {
  const { id, left, top, right, bottom } = getElementBox(element);
  const measured = syncedMeasurements[id];
  if (measured) return { width: measured.width, height: measured.height };
  return { width: (right - left) * gridSize, height: (bottom - top) * gridSize };
}
