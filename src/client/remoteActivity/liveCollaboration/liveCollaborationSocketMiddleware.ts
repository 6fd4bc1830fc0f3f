import type { AppAction } from '#common/actions/actionTypes.ts';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import type { LiveCollaborationSocketManager } from './LiveCollaborationSocketManager.ts';
import type { LiveCollaborationSocketAction } from './liveCollaborationActions.ts';
import {
  LIVE_COLLABORATION_SOCKET_CONNECT,
  LIVE_COLLABORATION_SOCKET_DISCONNECT,
  LIVE_COLLABORATION_SOCKET_UPDATE_CHANNEL,
} from './liveCollaborationConstants.ts';

function informManager(manager: LiveCollaborationSocketManager, action: AppAction & LiveCollaborationSocketAction) {
  if (action.sync) manager.emitAction(action);

  switch (action.type) {
    case LIVE_COLLABORATION_SOCKET_CONNECT:
      return manager.connectSocket(action);
    case LIVE_COLLABORATION_SOCKET_DISCONNECT:
      return manager.disconnectSocket();
    case LIVE_COLLABORATION_SOCKET_UPDATE_CHANNEL:
      return manager.updateChannel(action);
  }
}

export const createLiveCollaborationSocketMiddleware =
  (manager: LiveCollaborationSocketManager): AppMiddleware =>
  () =>
  (next) =>
  (action) => {
    const result = next(action);
    informManager(manager, action as LiveCollaborationSocketAction);
    return result;
  };
