import { MEASUREMENT_REMOVE, MEASUREMENT_SET } from './measurementsConstants.ts';
import type { ElementMeasurement } from './measurementsTypes.ts';
import { removeSyncedMeasurement, setSyncedMeasurement } from './syncedMeasurements.ts';

export function measurementsSet(id: string, measurements: ElementMeasurement) {
  setSyncedMeasurement(id, measurements);
  return { type: MEASUREMENT_SET, id, measurements } as const;
}

export function measurementsRemove(id: string) {
  removeSyncedMeasurement(id);
  return { type: MEASUREMENT_REMOVE, id } as const;
}

export type MeasurementsAction = ReturnType<typeof measurementsSet | typeof measurementsRemove>;
