/*
 * Keeps the native app's current status and a short history of the events that led to it. The
 * action takes the time when it is created, and the reducer only formats it for the local reader.
 */
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { RootState } from '../store/storeTypes.ts';

export const NATIVE_APP_LIFECYCLE_EVENT = 'NATIVE_APP_LIFECYCLE_EVENT';
const MAX_HISTORY = 20;

export type NativeLifecycleStatus = 'active' | 'inactive' | 'background';

export const nativeAppLifecycleAction = (status: NativeLifecycleStatus, lifecycleEvent: string) =>
  ({ type: NATIVE_APP_LIFECYCLE_EVENT, status, lifecycleEvent, timestamp: getCurrentTime() }) as const;

type NativeAppState = {
  currentStatus: NativeLifecycleStatus;
  history: { status: NativeLifecycleStatus; lifecycleEvent: string; timestamp: string }[];
};

/**
 * The status starts as active, so until the first event arrives the app counts as being in front.
 */
export function nativeAppLifecycleReducer(
  state: NativeAppState = { currentStatus: 'active', history: [] },
  action: ReturnType<typeof nativeAppLifecycleAction>,
): NativeAppState {
  if (action.type !== NATIVE_APP_LIFECYCLE_EVENT) return state;
  const { status, lifecycleEvent } = action;
  const entry = { status, lifecycleEvent, timestamp: new Date(action.timestamp).toLocaleString() };
  // The newest entry comes last, and the twenty-first pushes out the oldest. An event that repeats
  // the current status is still added.
  return { currentStatus: status, history: [...state.history, entry].slice(-MAX_HISTORY) };
}

/** Nothing outside the native apps. */
export const selectNativeAppLifecycleStatus = (state: RootState) => state.get('app').get('nativeApp')?.currentStatus;
