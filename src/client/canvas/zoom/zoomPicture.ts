import { clamp } from 'es-toolkit';
import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { getRectCenterPoint } from '#common/maths/geometry/rect/rectPointUtils.ts';

/**
 * What the viewport shows, however it is shared between scroll and transform:
 * a point of the canvas document lies at point × scale + corner, counted from the corner of the viewport.
 */
export type Picture = { scale: number; corner: Point };

/**
 * Keeps a point of the viewport still. Only one thing comes first: at full size no empty space is left before the
 * document, so on the way there that space closes by degrees.
 */
export function scalePictureAbout(picture: Picture, scale: number, point: Point, viewport: Size): Picture {
  const remainingWay = picture.scale === 1 ? 0 : Math.abs((scale - 1) / (picture.scale - 1));
  const move = (corner: number, fixed: number, length: number) => {
    const mostSpace = Math.max(0, length * (1 - scale), corner * remainingWay);
    return Math.min(fixed + (corner - fixed) * (scale / picture.scale), mostSpace);
  };
  const { x, y } = picture.corner;
  return { scale, corner: getPoint(move(x, point.x, viewport.width), move(y, point.y, viewport.height)) };
}

/** Uncovers nothing beyond the document, except the space that a zoomed-out board may have before it. */
export function panPicture(
  { scale, corner }: Picture,
  shift: Point,
  canvasDocumentSize: Size,
  viewport: Size,
): Picture {
  const move = (value: number, by: number, canvasLength: number, length: number) =>
    clamp(value + by, Math.min(value, 0, length - canvasLength * scale), Math.max(value, 0, length * (1 - scale)));
  const x = move(corner.x, shift.x, canvasDocumentSize.width, viewport.width);
  const y = move(corner.y, shift.y, canvasDocumentSize.height, viewport.height);
  return { scale, corner: getPoint(x, y) };
}

/** Slides as little as it takes to show all of the content, or else nothing but content. */
export function keepContentInView({ scale, corner }: Picture, content: Rect, viewport: Size): Picture {
  const slide = (value: number, start: number, end: number, length: number) => {
    const limits = [-start * scale, length - end * scale];
    return clamp(value, Math.min(...limits), Math.max(...limits));
  };
  const x = slide(corner.x, content.left, content.right, viewport.width);
  const y = slide(corner.y, content.top, content.bottom, viewport.height);
  return { scale, corner: getPoint(x, y) };
}

export function getCentredPicture(rect: Rect, scale: number, viewport: Size): Picture {
  const { x, y } = getRectCenterPoint(rect);
  return { scale, corner: getPoint(viewport.width / 2 - x * scale, viewport.height / 2 - y * scale) };
}

/** A picture on the way between two. Every point of the document travels in a straight line. */
export function mixPictures(from: Picture, to: Picture, share: number): Picture {
  const mix = (start: number, end: number) => start + (end - start) * share;
  return {
    scale: mix(from.scale, to.scale),
    corner: getPoint(mix(from.corner.x, to.corner.x), mix(from.corner.y, to.corner.y)),
  };
}
