export const THEME_MODE_SET = 'THEME_MODE_SET';
export const THEME_SET = 'THEME_SET';

export const THEME_LOCAL_STORAGE_KEY = 'quorvine.theme';

export const THEMES = {
  MATCH_BROWSER: 'MATCH_BROWSER',
  LIGHT: 'light-theme',
  DARK: 'dark-theme',
} as const;

/** What the user chose. */
export type ThemeMode = (typeof THEMES)[keyof typeof THEMES];

/** What is shown; also the body's class. */
export type Theme = typeof THEMES.LIGHT | typeof THEMES.DARK;
