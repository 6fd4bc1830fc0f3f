import { getDrawing } from '#common/drawings/drawingModel.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getTurnedSize } from '#common/images/imageRotation.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { getAspectRatio, type SizeLike } from '../../../components/images/aspectRatioUtils.ts';
import { getImageEditorData, getOriginalImage } from '../modal/imageModalUtils.ts';

/** So that strokes keep their precision on a small picture too. */
const NEW_FRAME_WIDTH = 2000;

/** A drawing lies on the whole, turned picture, so a crop can be widened again. `crop` is the part that shows. */
export function getImageDrawingFrame(element: MaybeElement) {
  const { width, height } = getOriginalImage(element) ?? {};
  if (!width || !height) return undefined;

  const edit = getImageEditorData(element) ?? { x: 0, y: 0, width, height, rotate: 0 };
  const turned = getTurnedSize({ width, height }, edit.rotate);
  const frameWidth = getDrawing(element)?.width ?? NEW_FRAME_WIDTH;
  const scale = frameWidth / turned.width;

  return {
    rotate: edit.rotate,
    frame: { width: frameWidth, height: turned.height * scale },
    crop: { x: edit.x * scale, y: edit.y * scale, width: edit.width * scale, height: edit.height * scale },
  };
}

type Box = Point & Size;

/** The largest part of the box that has the frame's proportions, about the same middle: what a picture shows in it. */
export function cutToProportions(box: Box, frame: SizeLike | undefined): Box {
  const ratio = getAspectRatio(frame) ?? box.width / box.height;
  const [width, height] = [Math.min(box.width, box.height * ratio), Math.min(box.height, box.width / ratio)];
  return { x: box.x + (box.width - width) / 2, y: box.y + (box.height - height) / 2, width, height };
}
