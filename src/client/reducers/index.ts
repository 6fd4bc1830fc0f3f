import type { AppAction } from '#common/actions/actionTypes.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { oneTrustReducer } from '../app/oneTrust/oneTrustReducer.ts';
import { isOwnLogoutAction } from '../auth/authUtils.ts';
import { boardCanvasOrderReducer } from '../element/board/canvasOrder/boardCanvasOrderReducer.ts';
import { elementsReducer } from '../element/reducers/elementsReducer.ts';
import { wrappedElementSummariesReducer } from '../element/summaries/wrappedElementSummariesReducer.ts';
import { platformReducer } from '../platform/platformReducer.ts';
import { routerReducer } from '../routing/routerReducer.ts';
import { combineSlices, type StateOf } from '../store/combineSlices.ts';
import { usersReducer } from '../user/usersReducer.ts';
import { permissionsReducer } from '../utils/permissions/permissionsReducer.ts';
import { asyncResourceReducer } from '../utils/services/http/asyncResource/reducers/asyncResourceReducer.ts';
import { undoRedoReducer } from '../utils/undoRedo/undoRedoReducer.ts';
import { clientAppReducer } from './appReducer.ts';
import { cacheReducer } from './cache/cacheReducer.ts';
import { lastSavedReducer } from './lastSavedReducer.ts';
import { localReducer } from './localReducer.ts';

/** The slices that see every action, other people's included. */
const rootReducersMap = {
  routing: routerReducer,
  elements: elementsReducer,
  permissions: permissionsReducer,
  users: usersReducer,
  canvasOrder: boardCanvasOrderReducer,
  app: clientAppReducer,
  local: localReducer,
  undoRedo: undoRedoReducer,
  lastSaved: lastSavedReducer,
  asyncResources: asyncResourceReducer,
  cache: cacheReducer,
  oneTrust: oneTrustReducer,
  platform: platformReducer,
};

export type RootState = StateOf<typeof rootReducersMap>;

export const rootReducer = combineSlices(rootReducersMap);

export function wrappedRootReducer(state: RootState | undefined, action: AppAction): RootState {
  if (action.type !== LOGOUT) return wrappedElementSummariesReducer(state, rootReducer(state, action), action);
  return state && !isOwnLogoutAction(action) ? state : rootReducer(undefined, action);
}
