import { clamp } from 'es-toolkit';
import type { ImageEditorData } from '#common/images/imageEdits.ts';
import { getTurnedSize } from '#common/images/imageRotation.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';

/** The sides that a grip moves, as points of the compass. With none, the whole rectangle moves. */
export const CROP_GRIPS = ['n', 'e', 's', 'w', 'nw', 'ne', 'se', 'sw'] as const;
export type CropGrip = (typeof CROP_GRIPS)[number] | '';

/** Turns the crop by a quarter to the left. The rectangle then holds the same part of the picture. */
export const turnCrop = ({ x, y, width, height, rotate }: ImageEditorData, picture: Size): ImageEditorData => ({
  x: y,
  y: getTurnedSize(picture, rotate).width - x - width,
  width: height,
  height: width,
  rotate: (rotate - 90) % 360 || 0,
});

export function dragCrop(crop: ImageEditorData, grip: CropGrip, shift: Point, picture: Size): ImageEditorData {
  const bounds = getTurnedSize(picture, crop.rotate);

  function dragAxis(start: number, length: number, delta: number, limit: number, [near, far]: string) {
    const least = Math.min(length, Math.ceil(limit / 50));
    const move = (value: number, min: number, max: number) => clamp(Math.round(value + delta), min, max);
    if (!grip) return [move(start, 0, limit - length), length];
    const end = start + length;
    const from = grip.includes(near) ? move(start, 0, end - least) : start;
    return [from, (grip.includes(far) ? move(end, start + least, limit) : end) - from];
  }

  const [x, width] = dragAxis(crop.x, crop.width, shift.x, bounds.width, 'we');
  const [y, height] = dragAxis(crop.y, crop.height, shift.y, bounds.height, 'ns');
  return { ...crop, x, y, width, height };
}
