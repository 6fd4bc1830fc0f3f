import type { ReactNode } from 'react';
import { getPaddingForAspectRatio, type SizeLike } from '../images/aspectRatioUtils.ts';
import './CropToGridContainer.scss';

type CropToGridContainerProps = {
  dimensions?: SizeLike;
  enableCrop?: boolean;
  cropInset?: number;
  gridSize?: number;
  widthPx?: number;
  children?: ReactNode;
};

/** Takes the height of its content's proportions, snapped to the grid, before the content has loaded. */
export function CropToGridContainer({ dimensions, enableCrop = true, children, ...crop }: CropToGridContainerProps) {
  const paddingBottom = getPaddingForAspectRatio({
    ...crop,
    savedSize: dimensions,
    cropToGrid: enableCrop,
    roundSaved: false,
  });
  return (
    <div className="CropToGridContainer" style={paddingBottom ? { paddingBottom, height: 0 } : undefined}>
      {children}
    </div>
  );
}
