/*
 * Keeps the grid size in the store as an immutable map. The first state comes from the screen if
 * there is one, and each later resize action sets size and name together.
 */
import { Map, type MapOf } from 'immutable';
import { getPageWindow } from '../../platform/environment.ts';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import type { GridAction } from './gridActions.ts';
import { GRID, GRID_RESIZE, type GridSizeEntry, type GridSizeName } from './gridConstants.ts';
import { chooseGridSize } from './gridUtils.ts';

type GridSizeFields = {
  size: number;
  name: GridSizeName;
  /** False in a state that was built without a screen. */
  initialized: boolean;
};

type GridSizeState = MapOf<GridSizeFields>;

const toState = ({ size, name }: GridSizeEntry, initialized: boolean): GridSizeState =>
  Map<GridSizeFields>({ size, name, initialized });

function createInitialState(): GridSizeState {
  const screen = getPageWindow()?.screen;
  // Large only fills the place here. The false flag makes GridSizeManager choose a size once it is
  // mounted.
  if (!screen) return toState(GRID.LARGE, false);
  // An embedded page starts small, whatever is remembered and however large the screen.
  if (isPlatformIframe(platformSingleton)) return toState(GRID.SMALL, true);
  return toState(chooseGridSize(screen, platformSingleton.features.isTouch), true);
}

export function gridReducer(state: GridSizeState = createInitialState(), action: GridAction): GridSizeState {
  if (action.type !== GRID_RESIZE) return state;
  return state.set('size', action.gridSize).set('name', action.sizeName).set('initialized', true);
}
