export const COLOR_POPUP_MODE = {
  COLOR: 'mode-color',
  COLOR_BAR: 'mode-color-bar',
  BACKGROUND: 'mode-background',
} as const;
export type ColorPopupMode = (typeof COLOR_POPUP_MODE)[keyof typeof COLOR_POPUP_MODE];

/** The buttons in one row of the popup. */
export const COLORS_PER_ROW = 7;
