/** The way in which an arrow points, towards its target. */
export const DIRECTION = {
  NORTH: 'NORTH',
  NORTH_EAST: 'NORTH_EAST',
  EAST: 'EAST',
  SOUTH_EAST: 'SOUTH_EAST',
  SOUTH: 'SOUTH',
  SOUTH_WEST: 'SOUTH_WEST',
  WEST: 'WEST',
  NORTH_WEST: 'NORTH_WEST',
} as const;
export type Direction = keyof typeof DIRECTION;

/** How near to a corner of the view a target beyond one edge counts as near that corner. */
export const EDGE_THRESHOLD_X = 40;
export const EDGE_THRESHOLD_Y = 40;
