import type { ElementMeasurement } from './measurementsTypes.ts';

/** The newest measurements, ahead of the store by one timer turn. Null for an element that is no longer drawn. */
export const syncedMeasurements: Record<string, ElementMeasurement | null | undefined> = Object.create(null);

export function setSyncedMeasurement(id: string, measurements: ElementMeasurement) {
  syncedMeasurements[id] = measurements;
}

export function removeSyncedMeasurement(id: string) {
  syncedMeasurements[id] = null;
}
