import { Map, type MapOf } from 'immutable';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { SET_ZOOM_LIMIT, type ZoomLimitAction } from '../../nativeBridges/crashRecovery/crashRecoveryReducer.ts';
import { combineSlices } from '../../store/combineSlices.ts';
import { EMPTY_CANVAS_SIZE } from '../utils/canvasConstants.ts';
import { NO_TRANSLATION, type ZoomMode } from '../zoom/zoomConstants.ts';
import type { CanvasAction } from './canvasActions.ts';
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

type InitialOrigins = Map<string, MapOf<{ canvasOrigin: MapOf<Point> }>>;

type ZoomFields = { mode: ZoomMode | null; scale: number; translation: MapOf<Point>; targetScale?: number };
type CanvasZoomState = MapOf<ZoomFields>;

const INITIAL_ZOOM = Map<ZoomFields>({ mode: null, scale: 1, translation: Map(NO_TRANSLATION) });

function canvasInitialStateReducer(state: InitialOrigins = Map(), action: CanvasAction): InitialOrigins {
  if (action.type !== CANVAS_SET_INITIAL_ORIGIN || state.has(action.boardId)) return state;
  return state.set(action.boardId, Map({ canvasOrigin: Map(action.canvasOrigin) }));
}

function canvasSizeReducer(state: MapOf<Size> = Map(EMPTY_CANVAS_SIZE), action: CanvasAction): MapOf<Size> {
  if (action.type !== CANVAS_SET_SIZE) return state;
  return state.set('width', action.canvasSize.width).set('height', action.canvasSize.height);
}

function scrollAreaSizeReducer(state: MapOf<Size> | null = null, action: CanvasAction): MapOf<Size> | null {
  switch (action.type) {
    case CANVAS_SET_SIZE:
    case CANVAS_SET_SCROLL_AREA_SIZE:
    case CANVAS_ZOOM_TRANSFORMATION_SET: {
      const size = action.scrollAreaSize;
      return size ? Map({ width: size.width, height: size.height }) : state;
    }
    // The stored size goes with its board: no scroll area is smaller, so the next board would get empty space.
    case CANVAS_ZOOM_RESET_STATE:
      return null;
    default:
      return state;
  }
}

function canvasScaledReducer(state = false, action: CanvasAction | { type: typeof USER_NAVIGATE }): boolean {
  switch (action.type) {
    case CANVAS_SCALE_ENABLE:
      return true;
    case CANVAS_SCALE_DISABLE:
    case USER_NAVIGATE:
      return false;
    case CANVAS_SCALE_TOGGLE:
      return !state;
    default:
      return state;
  }
}

function canvasZoomReducer(
  state: CanvasZoomState = INITIAL_ZOOM,
  action: CanvasAction | ZoomLimitAction,
): CanvasZoomState {
  switch (action.type) {
    case CANVAS_ZOOM_TRANSFORMATION_SET:
      return state
        .set('mode', action.mode)
        .set('scale', action.scale)
        .update('translation', (held) => held.set('x', action.translation.x).set('y', action.translation.y))
        .delete('targetScale');
    case SET_ZOOM_LIMIT:
      return state.get('scale') < action.limit ? state.set('targetScale', action.limit) : state;
    case CANVAS_ZOOM_TARGET_SCALE_SET:
      return state.set('targetScale', action.targetScale);
    case CANVAS_ZOOM_RESET_STATE:
      return INITIAL_ZOOM;
    default:
      return state;
  }
}

export const canvasReducer = combineSlices({
  initialState: canvasInitialStateReducer,
  size: canvasSizeReducer,
  scrollAreaSize: scrollAreaSizeReducer,
  scaled: canvasScaledReducer,
  zoom: canvasZoomReducer,
});
