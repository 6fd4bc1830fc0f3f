/**
 * Holds the grid sizes and the screen widths from which they apply. Both lists must stay in order
 * of rising breakpoint, because the lookup keeps the last row that matches.
 */
export const GRID_RESIZE = 'GRID_RESIZE';

export type GridSizeName = 'mobile' | 'small' | 'medium' | 'large';

export type GridSizeEntry = {
  /** Pixels in one grid unit. */
  size: number;
  /** The row applies to screens wider than this. */
  breakpoint: number;
  /**
   * Identifies the row, which the size cannot do: mobile and large are both 10.
   */
  name: GridSizeName;
};

export const GRID = {
  MOBILE: { size: 10, breakpoint: 0, name: 'mobile' },
  SMALL: { size: 8, breakpoint: 600, name: 'small' },
  MEDIUM: { size: 9, breakpoint: 1300, name: 'medium' },
  LARGE: { size: 10, breakpoint: 1900, name: 'large' },
} as const satisfies Record<string, GridSizeEntry>;

export const GRID_SIZE_LIST: GridSizeEntry[] = [GRID.MOBILE, GRID.SMALL, GRID.MEDIUM, GRID.LARGE];

export const GRID_SIZE_LIST_TOUCH_DEVICE: GridSizeEntry[] = [
  GRID.MOBILE,
  { ...GRID.SMALL, breakpoint: 1000 },
  GRID.MEDIUM,
  GRID.LARGE,
];
