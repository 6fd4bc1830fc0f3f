import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import type { Zoom, ZoomMode } from '../zoom/zoomConstants.ts';
import {
  CANVAS_SCALE_DISABLE,
  CANVAS_SCALE_ENABLE,
  CANVAS_SCALE_TOGGLE,
  CANVAS_SET_INITIAL_ORIGIN,
  CANVAS_SET_SCROLL_AREA_SIZE,
  CANVAS_SET_SIZE,
  CANVAS_ZOOM_RESET_STATE,
  CANVAS_ZOOM_TARGET_SCALE_SET,
  CANVAS_ZOOM_TRANSFORMATION_SET,
} from './canvasConstants.ts';

export const setCanvasSize = (sizes: { canvasSize: Size; scrollAreaSize?: Size }) =>
  ({ type: CANVAS_SET_SIZE, ...sizes }) as const;

const setCanvasScrollAreaSize = (scrollAreaSize?: Size) =>
  ({ type: CANVAS_SET_SCROLL_AREA_SIZE, scrollAreaSize }) as const;

export const setCanvasInitialSize = (initial: { boardId: string; canvasOrigin: Point }) =>
  ({ type: CANVAS_SET_INITIAL_ORIGIN, ...initial }) as const;

export const canvasScale = () => ({ type: CANVAS_SCALE_ENABLE }) as const;
export const canvasUnscale = () => ({ type: CANVAS_SCALE_DISABLE }) as const;
export const canvasToggleScale = () => ({ type: CANVAS_SCALE_TOGGLE }) as const;

export const setCanvasZoomTransformation = ({
  scale,
  translation,
  scrollAreaSize,
  mode = null,
}: Zoom & { scrollAreaSize?: Size; mode?: ZoomMode | null }) =>
  ({ type: CANVAS_ZOOM_TRANSFORMATION_SET, scale, translation, scrollAreaSize, mode }) as const;

export const setCanvasZoomTargetScale = (targetScale: number) =>
  ({ type: CANVAS_ZOOM_TARGET_SCALE_SET, targetScale }) as const;

export const resetCanvasZoomState = () => ({ type: CANVAS_ZOOM_RESET_STATE }) as const;

export type CanvasAction = ReturnType<
  | typeof setCanvasSize
  | typeof setCanvasScrollAreaSize
  | typeof setCanvasInitialSize
  | typeof canvasScale
  | typeof canvasUnscale
  | typeof canvasToggleScale
  | typeof setCanvasZoomTransformation
  | typeof setCanvasZoomTargetScale
  | typeof resetCanvasZoomState
>;
