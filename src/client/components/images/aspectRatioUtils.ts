import type { MapOf } from 'immutable';
import { prop } from '#common/utils/immutableHelper.ts';
import { roundPixelToNearestGridPoint } from '../../utils/grid/gridUtils.ts';

type Size = { width?: number; height?: number };
export type SizeLike = Size | MapOf<Size> | null;

type Crop = { cropInset?: number; widthPx?: number; gridSize?: number };

export function getAspectRatio(size: SizeLike | undefined) {
  const width = prop<number>('width', size);
  const height = prop<number>('height', size);
  return width && height ? width / height : undefined;
}

/** The ratio at which a box of that width ends on a grid line, less the inset. It keeps at least one row. */
function getCroppedToGridAspectRatio({
  aspectRatio,
  cropInset = 0,
  widthPx,
  gridSize,
}: Crop & { aspectRatio?: number }) {
  if (!aspectRatio || !widthPx || !gridSize) return undefined;
  const heightPx = roundPixelToNearestGridPoint(Math.round(widthPx / aspectRatio), gridSize);
  return widthPx / (Math.max(heightPx, gridSize) - cropInset);
}

type PaddingRequest = Crop & {
  savedSize?: SizeLike;
  forcedSize?: SizeLike;
  roundSaved?: boolean;
  cropToGrid?: boolean;
};

/** The bottom padding that gives an empty box these proportions. */
export function getPaddingForAspectRatio({
  savedSize,
  forcedSize,
  roundSaved = true,
  cropToGrid,
  ...crop
}: PaddingRequest) {
  const aspectRatio = getAspectRatio(forcedSize ?? savedSize);
  if (!aspectRatio) return undefined;
  const shownRatio = (cropToGrid && getCroppedToGridAspectRatio({ ...crop, aspectRatio })) || aspectRatio;
  const percentage = 100 * (1 / shownRatio);
  return `${!forcedSize && roundSaved ? Math.floor(percentage) : percentage}%`;
}
