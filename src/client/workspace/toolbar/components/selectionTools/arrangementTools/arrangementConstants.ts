export const ALIGNMENT_SIDE = {
  LEFT: 'LEFT',
  CENTER_HORIZ: 'CENTER_HORIZ',
  RIGHT: 'RIGHT',
  TOP: 'TOP',
  CENTER_VERT: 'CENTER_VERT',
  BOTTOM: 'BOTTOM',
} as const;

export const DISTRIBUTION_DIRECTION = { HORIZONTAL: 'HORIZONTAL', VERTICAL: 'VERTICAL' } as const;

export type Arrangement = keyof typeof ALIGNMENT_SIDE | keyof typeof DISTRIBUTION_DIRECTION;
