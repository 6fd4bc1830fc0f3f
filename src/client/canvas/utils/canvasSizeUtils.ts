import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import type { PlatformDetails } from '#common/platform/platformTypes.ts';
import { isPlatformIframe, isPlatformTablet } from '../../platform/platformDetailsUtils.ts';

// In grid units: the free space that is kept to the right of the content and below it.
const PADDING_IFRAME: Point = { x: 5, y: 5 };
const PADDING_ZOOMED_OUT: Point = { x: 5, y: 5 };
const PADDING_TABLET: Point = { x: 50, y: 50 };
const CANVAS_ELEMENT_PADDING_STANDARD: Point = { x: 50, y: 40 };

function getCanvasDocumentBottomRightPaddingGridUnits(zoomScale: number, platform: PlatformDetails): Point {
  if (isPlatformIframe(platform)) return PADDING_IFRAME;
  if (zoomScale < 1) return PADDING_ZOOMED_OUT;
  return isPlatformTablet(platform) ? PADDING_TABLET : CANVAS_ELEMENT_PADDING_STANDARD;
}

/** The canvas never gets smaller. While zoomed out, it grows only for content beyond its edge. */
export function calculateNextCanvasSize(
  current: Size,
  content: Pick<Rect, 'right' | 'bottom'>,
  gridSize: number,
  zoomScale: number,
  platform: PlatformDetails,
): Size {
  const padding = getCanvasDocumentBottomRightPaddingGridUnits(zoomScale, platform);
  const extend = (length: number, contentEdge: number, space: number) =>
    zoomScale >= 1 || contentEdge > length ? Math.round(Math.max(length, contentEdge + space * gridSize)) : length;

  return {
    width: extend(current.width, content.right, padding.x),
    height: extend(current.height, content.bottom, padding.y),
  };
}

/** Answers the size itself when it is large enough. */
export const getMinimumCanvasDocumentSize = (size: Size, minimum: Size | null | undefined): Size =>
  minimum && (size.width < minimum.width || size.height < minimum.height)
    ? { width: Math.max(size.width, minimum.width), height: Math.max(size.height, minimum.height) }
    : size;
