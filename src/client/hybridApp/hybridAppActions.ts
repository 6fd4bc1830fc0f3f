import type { Theme } from '../theme/themeConstants.ts';
import { HYBRID_APP_CHANGE_THEME } from './hybridAppConstants.ts';

export const changeNativeTheme = (theme: Theme) => ({ type: HYBRID_APP_CHANGE_THEME, theme }) as const;
