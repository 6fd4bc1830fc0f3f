import type { AppAction } from '#common/actions/actionTypes.ts';
import { getIgnoredActionTypes, isBatchAction } from '#common/actions/batchActions.ts';
import { getUserIdFromAction, isAction } from '#common/actionUtils.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { ELECTRON_APP_SLEEP, ELECTRON_APP_WAKE } from '#common/electron/electronConstants.ts';
import { isOwnLogoutAction } from '../../auth/authUtils.ts';
import { isDesktopApp, isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import type { AppMiddleware, RootState } from '../../store/storeTypes.ts';
import { CURRENT_USER_GET_FAILURE, CURRENT_USER_SET, GUEST_USER_ID } from '../../user/currentUserConstants.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { isBoardPreviewEnabledSelector } from '../../workspace/boardPreview/boardPreviewSelector.ts';
import {
  AsyncResourceType,
  RESOURCES_FETCHED,
  RESOURCES_FETCHING,
} from '../services/http/asyncResource/asyncResourceConstants.ts';
import { prepareActionForServer, shouldSyncAction } from './prepareActionForServer.ts';
import type { SocketManager } from './SocketManager.ts';
import type { ChannelsUpdatedAction, SaveCheckQuestion } from './socketActions.ts';
import {
  CHANNELS_UPDATED,
  SOCKET_FORCE_CONNECT,
  SOCKET_FORCE_DISCONNECT,
  SOCKET_SAVE_CHECK,
} from './socketConstants.ts';

/** The id decides: whoever has a stored token is no guest, but without the record an entry would have no owner. */
const isUserKnown = (state: RootState) => getCurrentUserId(state) !== GUEST_USER_ID;

const travelsAsMembers = (action: AppAction) => isBatchAction(action) && getIgnoredActionTypes(action).length > 0;

const isOutgoing = (state: RootState, action: AppAction) =>
  !action.remote && shouldSyncAction(action) && isUserKnown(state) && !travelsAsMembers(action);

const isOfBoards = (action: AppAction & { resource?: string }) => action.resource === AsyncResourceType.boards;

function informManager(manager: SocketManager, action: AppAction, state: RootState) {
  if (isOwnLogoutAction(action)) return manager.forgetUser();
  if (isAction<ChannelsUpdatedAction>(action, CHANNELS_UPDATED)) return manager.updateChannels(action);
  if (isAction<SaveCheckQuestion>(action, SOCKET_SAVE_CHECK)) return manager.checkSaved(action);

  switch (action.type) {
    case RESOURCES_FETCHING:
      return isOfBoards(action) && manager.noteBoardFetch();
    case RESOURCES_FETCHED:
      return isOfBoards(action) && manager.noteBoardAnswer();
    case CURRENT_USER_SET:
      return manager.connectSocket(getUserIdFromAction(action));
    case CURRENT_USER_GET_FAILURE:
      return isUserKnown(state) && manager.waitForService(getCurrentUserId(state));
    case SOCKET_FORCE_CONNECT:
    case ELECTRON_APP_WAKE:
      return manager.connectSocket();
    case SOCKET_FORCE_DISCONNECT:
    case ELECTRON_APP_SLEEP:
      return manager.suspend();
  }
}

export const createSocketMiddleware =
  (manager: SocketManager): AppMiddleware =>
  ({ getState }) =>
  (next) => {
    if (isPlatformIframe(getPlatformDetailsSelector(getState()))) return next;

    // Edits are queued before the reducers run: what a subscriber dispatches in answer to one must not overtake it.
    const outgoing: { action: AppAction; stateBefore: RootState }[] = [];

    function emitOutgoing() {
      for (const { action, stateBefore } of outgoing.splice(0)) {
        // A sign-out has just wiped the user who sends it.
        manager.emitAction(prepareActionForServer(action.type === LOGOUT ? stateBefore : getState(), action));
      }
    }

    return (action) => {
      // A page that shows a preview sends nothing. The shell goes on, since its socket outlives that page.
      if (isBoardPreviewEnabledSelector(getState()) && !isDesktopApp(platformSingleton)) return next(action);
      if (isOutgoing(getState(), action)) outgoing.push({ action, stateBefore: getState() });
      const result = next(action);
      emitOutgoing();
      informManager(manager, action, getState());
      return result;
    };
  };
