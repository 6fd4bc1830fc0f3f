// Edges and corners run clockwise.
export const RECT_EDGES = { top: 'top', right: 'right', bottom: 'bottom', left: 'left' } as const;
export type RectEdge = keyof typeof RECT_EDGES;

/**
 * `getCornerPoint` matches the first three names and takes anything else for the bottom left.
 */
export const RECT_CORNERS = {
  TOP_LEFT: 'TOP_LEFT',
  TOP_RIGHT: 'TOP_RIGHT',
  BOTTOM_RIGHT: 'BOTTOM_RIGHT',
  BOTTOM_LEFT: 'BOTTOM_LEFT',
} as const;
