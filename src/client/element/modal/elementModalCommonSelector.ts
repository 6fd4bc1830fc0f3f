import { getModalSlice } from '../../components/modal/modalSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

export const getCurrentModalElementId = (state: RootState) => getModalSlice(state).get('elementModal').get('elementId');

export const getIsElementOpenInModal = (state: RootState, { elementId }: { elementId: string }) =>
  getCurrentModalElementId(state) === elementId;
