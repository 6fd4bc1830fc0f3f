import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';

export const TOOL_HEIGHT = {
  SQUARE: { large: 48, medium: 48, small: 43 },
  SHORT: { large: 38, medium: 38, small: 35 },
} as const;

/** The room that every tool takes besides its height. Tool.scss draws with the same figures. */
export const TOOL_SPACING = { large: 16, medium: 14, small: 13 } as const;

/** A higher value leaves the toolbar earlier. */
export const COLLAPSE_ORDER = { NEVER: 0, LATE: 10, DEFAULT: 100, EARLY: 1000, ALWAYS: 10000 } as const;

export const ALL_APP_MODES = [QuorvineApplicationMode.desktop, QuorvineApplicationMode.mobile] as const;

export const MetaToolIds = {
  MORE: 'META_MORE',
  DIVIDER: 'META_DIVIDER',
  HIDE_TOOLBAR: 'META_HIDE_TOOLBAR',
  FAKE_TOOL: 'FAKE_TOOL',
} as const;
