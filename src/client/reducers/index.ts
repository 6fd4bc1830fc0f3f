/*
 * Combines the slices into the root state and wraps them in layers that treat some actions as a
 * matter of the whole store. An action first passes the batch layer, then the layer that takes
 * over a handed state or resets on sign-out, and only then the slices. Two last steps update the
 * fetch states of created elements and the element summaries, which need more than one slice can
 * see.
 */
import type { AppAction } from '#common/actions/actionTypes.ts';
import { createFlatBatch, flattenBatch, isBatchAction } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { ELECTRON_STATE_HANDED_OVER } from '#common/electron/electronConstants.ts';
import { oneTrustReducer } from '../app/oneTrust/oneTrustReducer.ts';
import { isOwnLogoutAction } from '../auth/authUtils.ts';
import { debugReducer } from '../debug/debugReducer.ts';
import { boardCanvasOrderReducer } from '../element/board/canvasOrder/boardCanvasOrderReducer.ts';
import { commentsReducer } from '../element/comment/store/commentsReducer.ts';
import { elementsReducer } from '../element/reducers/elementsReducer.ts';
import { wrappedElementSummariesReducer } from '../element/summaries/wrappedElementSummariesReducer.ts';
import { notificationsReducer } from '../notifications/reducers/notificationsReducer.ts';
import { localCacheReducer } from '../offline/cache/localCacheReducer.ts';
import { platformReducer } from '../platform/platformReducer.ts';
import { remoteActivityReducer } from '../remoteActivity/remoteActivityReducer.ts';
import { routerReducer } from '../routing/routerReducer.ts';
import { markBatchReducer } from '../store/batching.ts';
import { combineSlices, type StateOf } from '../store/combineSlices.ts';
import { type StateHandOverAction, takeHandedState } from '../store/shellState.ts';
import { usersReducer } from '../user/usersReducer.ts';
import { permissionsReducer } from '../utils/permissions/permissionsReducer.ts';
import { asyncResourceReducer } from '../utils/services/http/asyncResource/reducers/asyncResourceReducer.ts';
import { createdElementsReducer } from '../utils/services/http/asyncResource/reducers/createdElementsReducer.ts';
import { undoRedoReducer } from '../utils/undoRedo/undoRedoReducer.ts';
import { boardExportReducer } from '../workspace/export/boardExportReducer.ts';
import { clientAppReducer } from './appReducer.ts';
import { cacheReducer } from './cache/cacheReducer.ts';
import { lastSavedReducer } from './lastSavedReducer.ts';
import { localReducer } from './localReducer.ts';

/** The slices that see every action, other people's included. */
const rootReducersMap = {
  debug: debugReducer,
  routing: routerReducer,
  elements: elementsReducer,
  permissions: permissionsReducer,
  comments: commentsReducer,
  users: usersReducer,
  remoteActivity: remoteActivityReducer,
  notifications: notificationsReducer,
  canvasOrder: boardCanvasOrderReducer,
  app: clientAppReducer,
  local: localReducer,
  undoRedo: undoRedoReducer,
  lastSaved: lastSavedReducer,
  asyncResources: asyncResourceReducer,
  cache: cacheReducer,
  localCache: localCacheReducer,
  boardExport: boardExportReducer,
  oneTrust: oneTrustReducer,
  platform: platformReducer,
};

export type RootState = StateOf<typeof rootReducersMap>;

/**
 * The `app` slice runs in a wrapper here, while the type above comes from the plain map, so the
 * wrapper must keep the shape of the slice's state.
 */
const rootReducer = combineSlices({ ...rootReducersMap, app: markBatchReducer(clientAppReducer) });

function resettingRootReducer(state: RootState | undefined, action: AppAction): RootState {
  // Without a state there is nothing to hand over to, and the action goes to the slices like any
  // other.
  if (state && isAction<StateHandOverAction>(action, ELECTRON_STATE_HANDED_OVER)) {
    return takeHandedState(state, action.state);
  }
  if (action.type !== LOGOUT) return rootReducer(state, action);
  // Another device's sign-out must return the very same state, so that nothing depending on it is
  // recomputed. Without a state, the slices still have to build one.
  if (!state || !isOwnLogoutAction(action)) return state ?? rootReducer(undefined, action);

  // A downloaded update belongs to the installation and not to the user, and is announced only once.
  const electron = state.get('app').get('electron')?.delete('closeMessage');
  // The window stays on its page, so the location stays too.
  const fresh = rootReducer(undefined, action).set('routing', state.get('routing'));
  return electron ? fresh.update('app', (app) => app.set('electron', electron)) : fresh;
}

function batchingRootReducer(state: RootState | undefined, action: AppAction): RootState {
  if (!isBatchAction(action)) return resettingRootReducer(state, action);
  // Nested batches are unpacked first, so a sign-out deep inside one is found too.
  const members = flattenBatch(action);
  // A sign-out is about all slices at once.
  return members.some(({ type }) => type === LOGOUT)
    ? members.reduce(resettingRootReducer, state ?? rootReducer(undefined, createFlatBatch([])))
    : resettingRootReducer(state, createFlatBatch(members));
}

/** The store's reducer. The steps after the slices cost time for every element, so a batch takes them only once. */
export function wrappedRootReducer(state: RootState | undefined, action: AppAction): RootState {
  const reduced = batchingRootReducer(state, action);
  // Receives the action as it was dispatched, not the flattened batch, so it has to look into
  // nested batches itself.
  const next = reduced.set('asyncResources', createdElementsReducer(reduced.get('asyncResources'), action));
  // Runs last because it compares the state before the action with the finished one. When neither
  // step changes anything, the old state object comes back.
  return wrappedElementSummariesReducer(state, next, action);
}
