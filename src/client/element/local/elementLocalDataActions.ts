import { ELEMENT_LOCAL_DATA_SET } from '#common/elements/elementConstants.ts';
import type { ElementLocalFields } from './elementLocalDataUtils.ts';

export type ElementLocalDataUpdate = { id: string; data: ElementLocalFields };

export const setMultipleElementsLocalData = ({
  updates,
  transactionId,
}: {
  updates: ElementLocalDataUpdate[];
  transactionId?: number;
}) => ({ type: ELEMENT_LOCAL_DATA_SET, updates, transactionId }) as const;

export const setElementLocalData = ({ id, data, transactionId }: ElementLocalDataUpdate & { transactionId?: number }) =>
  setMultipleElementsLocalData({ updates: [{ id, data }], transactionId });

export type ElementLocalDataAction = ReturnType<typeof setMultipleElementsLocalData>;
