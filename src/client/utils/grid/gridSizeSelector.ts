import type { RootState } from '../../store/storeTypes.ts';

const getSlice = (state: RootState) => state.get('app').get('gridSize');

export const globalGridSizeSelector = (state: RootState) => getSlice(state).get('size');

/** A view that is handed a grid size of its own, as a preview is, overrides the window's. */
export const getGridSize = (state: RootState, props?: { gridSize?: number }) =>
  props?.gridSize || globalGridSizeSelector(state);

export const getGridSizeName = (state: RootState) => getSlice(state).get('name');
export const getIsGridSizeInitialized = (state: RootState) => getSlice(state).get('initialized');
