/*
 * Turns an avatar's nominal size into whole pixels for the current grid, rounding up.
 */
import { useAppSelector } from '../../store/storeHooks.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { scaleToGrid } from '../../utils/grid/gridUtils.ts';

export type AvatarSizeProps = {
  /** In pixels at the large grid size. */
  size: number;
  /**
   * Takes the place of the store's grid size when given, even if it is 0.
   */
  gridSize?: number;
};

export const useAvatarSizePx = ({ size, gridSize }: AvatarSizeProps) =>
  useAppSelector((state) => Math.ceil(scaleToGrid(size, gridSize ?? getGridSize(state))));
