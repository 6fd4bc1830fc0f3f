import { clamp } from 'es-toolkit';
import { ZOOM_PROPS } from './zoomConstants.ts';

export const ZOOM_DIRECTIONS = { UNKNOWN: 'UNKNOWN', IN: 'IN', OUT: 'OUT' } as const;
type ZoomDirection = (typeof ZOOM_DIRECTIONS)[keyof typeof ZOOM_DIRECTIONS];

/** The direction stays unknown until the fingers have told a pinch from a mere move. */
export type Pinch = { startSpan: number; startScale: number; direction: ZoomDirection };

/** A pinch stays on the side of full size on which it began, or to which it first went. */
export function getZoomNextScaleOnTouch({ startSpan, startScale, direction }: Pinch, span: number, minScale: number) {
  const scale = (startScale * span) / startSpan;
  const isEnlarged = startScale === 1 ? direction === ZOOM_DIRECTIONS.IN : startScale > 1;
  return isEnlarged ? clamp(scale, 1, ZOOM_PROPS.MAX_SCALE) : clamp(scale, minScale, 1);
}
