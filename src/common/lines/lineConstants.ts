export const LINE_DISPLAY_NAME = 'Line';

export const LINE_STYLE = { SOLID: 'SOLID', DASHED: 'DASHED', DOTTED: 'DOTTED' } as const;
export const LINE_MARKER_STYLE = { ARROW: 'ARROW', DOT: 'DOT', NONE: 'NONE' } as const;
export const LINE_WEIGHT = { S: 1, M: 2, L: 4 } as const;

/** The content keys of the two edges. */
const LINE_EDGE = { start: 'start', end: 'end' } as const;
export type LineEdgeName = keyof typeof LINE_EDGE;
export const LINE_EDGES = Object.values(LINE_EDGE);

// The length is in grid units.
export const MIN_LINE_LENGTH = 4;
export const DEFAULT_LINE_WIDTH = 17;
export const DEFAULT_LINE_HEIGHT = DEFAULT_LINE_WIDTH;
