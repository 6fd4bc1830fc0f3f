import { mapValues } from 'es-toolkit';
import { roundToStep } from '../roundToStep.ts';

/** A plain point, size or rectangle. */
export type Numbers = Record<string, number>;

export const mapFields = <Fields extends Numbers>(record: Fields, change: (value: number) => number) =>
  mapValues(record, change) as Fields;

export const roundVals = <Fields extends Numbers>(record: Fields) => mapFields(record, (value) => roundToStep(value));
export const roundUpVals = <Fields extends Numbers>(record: Fields) =>
  mapFields(record, (value) => Math.ceil(value) + 0);
