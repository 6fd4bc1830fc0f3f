/*
 * Converts between pixels and grid points and picks the grid size for a screen. Going to grid
 * points divides by the pixels of one unit and rounds, and going back multiplies. For a screen, a
 * remembered name comes first, and only without one do the breakpoint lists decide.
 */
import { GRID, GRID_SIZE_LIST, GRID_SIZE_LIST_TOUCH_DEVICE, type GridSizeEntry } from './gridConstants.ts';
import { getGridSizeLocalStorage } from './gridSizeStorageService.ts';

/** Keeps neighbours on the grid from touching. */
export const ELEMENT_GAP_PX = 2;

// Adding zero turns -0 into 0, which would otherwise count as a change of position.
export const pixelsToGridPoints = (px: number, gridSize: number) => Math.round(px / gridSize) + 0;
/**
 * Rounds towards minus infinity, not towards zero: at 8 pixels a unit, 15 gives 1 and -1 gives -1.
 */
export const pixelsToPrevGridPoints = (px: number, gridSize: number) => Math.floor(px / gridSize) + 0;
/**
 * A pixel already on the grid stays: at 8 pixels a unit, 16 gives 2 and 17 gives 3.
 */
export const pixelsToNextGridPoints = (px: number, gridSize: number) => Math.ceil(px / gridSize) + 0;
export const gridPointsToPixels = (gridPoints: number, gridSize: number) => gridPoints * gridSize;

export const roundPixelToNearestGridPoint = (px: number, gridSize: number) =>
  gridPointsToPixels(pixelsToGridPoints(px, gridSize), gridSize);

export const roundPixelToNextGridPoint = (px: number, gridSize: number) =>
  gridPointsToPixels(pixelsToNextGridPoints(px, gridSize), gridSize);

export const positionPixelsToGridPoints = ({ x, y }: { x: number; y: number }, gridSize: number) => ({
  x: pixelsToGridPoints(x, gridSize),
  y: pixelsToGridPoints(y, gridSize),
});

/** A length in pixels that was designed for the large grid, at the given one. */
export const scaleToGrid = (value: number, gridSize: number) => (value * gridSize) / GRID.LARGE.size;
/**
 * The inverse of scaleToGrid: 16 pixels on the small grid are 16 * 10 / 8 = 20 on the large one.
 */
export const scaleToLargeGridPixels = (value: number, gridSize: number) => (value * GRID.LARGE.size) / gridSize;

/**
 * The gap comes off the width, so 10 units of 8 pixels make 78.
 */
export const getElementStyle = (width: number, gridSize: number, isAuto = false) => ({
  width: isAuto ? ('auto' as const) : gridPointsToPixels(width, gridSize) - ELEMENT_GAP_PX,
});

export const getGridSizeBodyClassName = (name: string) => `app-size-${name}`;
export const ALL_GRID_SIZE_CLASS_NAMES = GRID_SIZE_LIST.map(({ name }) => getGridSizeBodyClassName(name));

export const isSmallGridSize = (size: number) => size === GRID.SMALL.size;
export const isMediumGridSize = (size: number) => size === GRID.MEDIUM.size;
/**
 * True on the mobile grid too, whose unit is also 10 pixels.
 */
export const isLargeGridSize = (size: number) => size === GRID.LARGE.size;

/**
 * Each row below the width replaces the one before, so the list must rise by breakpoint. A width
 * of 1400 passes 600 and 1300 but not 1900, which gives medium. The first row is the fallback, and
 * an empty list would throw.
 */
export const getGridSizeForWidth = (width: number, list: GridSizeEntry[]) =>
  list.reduce((chosen, row) => (row.breakpoint < width ? row : chosen));

/** A touch screen may be turned, so its longer side counts. */
export const calculateGridSize = (width: number, height: number, isTouch: boolean) =>
  isTouch
    ? getGridSizeForWidth(Math.max(width, height), GRID_SIZE_LIST_TOUCH_DEVICE)
    : getGridSizeForWidth(width, GRID_SIZE_LIST);

/**
 * Undefined if nothing is stored or the name is unknown, which leaves the choice to the screen.
 */
export function getStoredGridSize() {
  const storedName = getGridSizeLocalStorage();
  return GRID_SIZE_LIST.find(({ name }) => name === storedName);
}

export const chooseGridSize = (screen: { width: number; height: number }, isTouch: boolean) =>
  getStoredGridSize() ?? calculateGridSize(screen.width, screen.height, isTouch);
