import { Map as ImMap, type MapOf } from 'immutable';
import { THEMES, type Theme } from '../theme/themeConstants.ts';
import type { changeNativeTheme } from './hybridAppActions.ts';
import { HYBRID_APP_CHANGE_THEME } from './hybridAppConstants.ts';

type HybridAppFields = { nativeTheme: Theme };

const initialState = ImMap<HybridAppFields>({ nativeTheme: THEMES.LIGHT });

export const hybridAppReducer = (
  state: MapOf<HybridAppFields> = initialState,
  action: ReturnType<typeof changeNativeTheme>,
) => (action.type === HYBRID_APP_CHANGE_THEME ? state.set('nativeTheme', action.theme) : state);
