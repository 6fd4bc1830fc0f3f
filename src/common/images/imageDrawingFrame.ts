import { getDrawing } from '../drawings/drawingModel.ts';
import type { MaybeElement } from '../elements/elementModel.ts';
import { getImageEditorData, getOriginalImage } from './imageEdits.ts';
import { getTurnedSize } from './imageRotation.ts';

/** A new frame is this wide so that strokes keep their precision on a small picture too. */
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
