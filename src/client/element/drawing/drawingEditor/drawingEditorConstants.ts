export const TOOL_MODES = { DRAW: 'draw', SELECT: 'select', ERASE: 'erase' } as const;
export type ToolMode = (typeof TOOL_MODES)[keyof typeof TOOL_MODES];

/** The sizes are in pixels, before the board's zoom. */
export const STROKE_SIZES = { SMALL: 4, MEDIUM: 8, LARGE: 16, EXTRA_LARGE: 32 } as const;

export const MAX_UNDO_SIZE = 100;

/** How near a pointer must come to a stroke to erase or select it, in pixels of the screen. */
export const POINTER_REACH = 5;
