/*
 * Builds the actions that change the grid size. A step up or down reads the current name from the
 * store, picks the neighbouring row and dispatches its size and name together. Where the step
 * enters or leaves the mobile layout, the application mode in the platform details is updated
 * after the size.
 */
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { isDebugEnabled } from '../../debug/debugUtil.ts';
import { updatePlatformDetails } from '../../platform/platformActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { GRID, GRID_RESIZE, type GridSizeEntry, type GridSizeName } from './gridConstants.ts';
import { getGridSizeName } from './gridSizeSelector.ts';

export const setGridSize = (gridSize: number, sizeName: GridSizeName) =>
  ({ type: GRID_RESIZE, gridSize, sizeName }) as const;

export type GridAction = ReturnType<typeof setGridSize>;

function getSmallerGridSize(name: GridSizeName): GridSizeEntry {
  if (name === GRID.LARGE.name) return GRID.MEDIUM;
  if (name === GRID.MEDIUM.name) return GRID.SMALL;
  // Small is the lowest step unless debugging is on, so a step down from small gives small again.
  return isDebugEnabled() ? GRID.MOBILE : GRID.SMALL;
}

function getLargerGridSize(name: GridSizeName): GridSizeEntry {
  if (name === GRID.MOBILE.name) return GRID.SMALL;
  return name === GRID.SMALL.name ? GRID.MEDIUM : GRID.LARGE;
}

const applyGridSize =
  ({ size, name }: GridSizeEntry, appMode?: QuorvineApplicationMode): AppThunk =>
  (dispatch) => {
    dispatch(setGridSize(size, name));
    if (appMode) dispatch(updatePlatformDetails({ appMode }));
  };

export const decreaseGridSize = (): AppThunk => (dispatch, getState) => {
  const row = getSmallerGridSize(getGridSizeName(getState()));
  // Compares the row itself, since mobile and large have the same size of 10. Without a mode, the
  // platform details stay as they are.
  dispatch(applyGridSize(row, row === GRID.MOBILE ? QuorvineApplicationMode.mobile : undefined));
};

export const increaseGridSize = (): AppThunk => (dispatch, getState) => {
  const row = getLargerGridSize(getGridSizeName(getState()));
  // Only a step up from mobile arrives at small, so this is the moment of leaving the mobile
  // layout.
  dispatch(applyGridSize(row, row === GRID.SMALL ? QuorvineApplicationMode.desktop : undefined));
};

export const switchToDesktopMode = () => applyGridSize(GRID.LARGE, QuorvineApplicationMode.desktop);
export const switchToMobileMode = () => applyGridSize(GRID.MOBILE, QuorvineApplicationMode.mobile);
