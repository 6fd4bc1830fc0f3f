import { getAspectRatio, type SizeLike } from '#client/components/images/aspectRatioUtils.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';

type Box = Point & Size;

/** The largest part of the box that has the frame's proportions, about the same middle: what a picture shows in it. */
export function cutToProportions(box: Box, frame: SizeLike | undefined): Box {
  const ratio = getAspectRatio(frame) ?? box.width / box.height;
  const [width, height] = [Math.min(box.width, box.height * ratio), Math.min(box.height, box.width / ratio)];
  return { x: box.x + (box.width - width) / 2, y: box.y + (box.height - height) / 2, width, height };
}
