import type { RootState } from '../store/storeTypes.ts';
import { THEMES } from './themeConstants.ts';

const getSlice = (state: RootState) => state.get('app').get('theme');

export const getThemeInitialisedSelector = (state: RootState) => getSlice(state).get('initialised');
const getThemeSelector = (state: RootState) => getSlice(state).get('theme');
export const getThemeModeSelector = (state: RootState) => getSlice(state).get('mode');
export const getThemeIsDarkMode = (state: RootState) => getThemeSelector(state) === THEMES.DARK;
