import type { RootState } from '../../store/storeTypes.ts';

const getResizingState = (state: RootState) => state.get('app').get('resizing');

export const isCurrentlyResizingElement = (state: RootState) => getResizingState(state).get('isResizing');
export const getResizedElementId = (state: RootState) => getResizingState(state).get('resizedElementId');
