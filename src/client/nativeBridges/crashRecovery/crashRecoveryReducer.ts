import { Map as ImMap, type MapOf } from 'immutable';
import type { RootState } from '../../store/storeTypes.ts';

export const SET_ZOOM_LIMIT = 'SET_ZOOM_LIMIT';

export const setZoomLimit = (limit: number) => ({ type: SET_ZOOM_LIMIT, limit }) as const;
export type ZoomLimitAction = ReturnType<typeof setZoomLimit>;

type CrashRecoveryState = MapOf<{ zoomLimit: number }>;

export const crashRecoveryReducer = (
  state: CrashRecoveryState = ImMap({ zoomLimit: 0 }),
  action: ZoomLimitAction,
): CrashRecoveryState => (action.type === SET_ZOOM_LIMIT ? state.set('zoomLimit', action.limit) : state);

/** The smallest scale that this device can bear on the current board; 0 without a limit. */
export const selectMinimumZoomScale = (state: RootState) =>
  state.get('app').get('crashRecovery')?.get('zoomLimit') ?? 0;
