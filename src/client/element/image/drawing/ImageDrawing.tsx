import { getViewBox } from '#client/utils/svgUtils.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { getImageDrawingFrame } from '#common/images/imageDrawingFrame.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { DrawingSvg } from '../../drawing/DrawingSvg.tsx';
import { cutToProportions } from './cutToProportions.ts';
import './ImageDrawing.scss';

export type ImageDrawingProps = {
  element: MaybeElement;
  /** The size that takes the place of the saved frame. */
  tempMediaSize?: Size;
};

export function ImageDrawing({ element, tempMediaSize }: ImageDrawingProps) {
  const crop = getImageDrawingFrame(element)?.crop;
  const frame = tempMediaSize ?? getMedia(element);
  return (
    <DrawingSvg
      className="ImageDrawing"
      element={element}
      viewBox={getViewBox(crop && cutToProportions(crop, frame))}
    />
  );
}
