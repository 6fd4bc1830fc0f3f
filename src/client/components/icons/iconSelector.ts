/*
 * Picks the icon chain for the theme and grid size in the store.
 */
import type { RootState } from '../../store/storeTypes.ts';
import { getThemeIsDarkMode } from '../../theme/themeSelector.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import type { IconSize } from './iconConstants.ts';
import { getIconChain, getIconSizeForGridSize } from './iconSets.ts';

/**
 * Returns one of six prebuilt chains, so the reference changes only with theme or size and
 * subscribers do not render needlessly.
 */
export const getCurrentIconChain = (state: RootState, size?: IconSize) =>
  getIconChain(getThemeIsDarkMode(state), size ?? getIconSizeForGridSize(getGridSize(state)));
