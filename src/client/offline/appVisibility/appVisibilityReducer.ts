import type { Action } from '#common/actions/actionTypes.ts';
import { APP_BECAME_HIDDEN, APP_BECAME_VISIBLE } from './appVisibilityActions.ts';

type AppVisibilityState = { isAppVisible: boolean };

const VISIBLE: AppVisibilityState = { isAppVisible: true };
const HIDDEN: AppVisibilityState = { isAppVisible: false };

export function appVisibilityReducer(state = VISIBLE, { type }: Action): AppVisibilityState {
  if (type === APP_BECAME_VISIBLE) return VISIBLE;
  return type === APP_BECAME_HIDDEN ? HIDDEN : state;
}
