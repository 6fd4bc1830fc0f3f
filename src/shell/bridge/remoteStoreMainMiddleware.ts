/*
 * Mirrors actions between the shell's store and the window's. The window can ask for the state
 * synchronously; its actions are dispatched here with the mark clientProcess, and the shell's own
 * go out with the mark mainProcess. The first mark keeps an action from being sent back.
 */
import { storeDeviceId } from '#client/device/deviceService.ts';
import { getStateForWindow } from '#client/store/shellState.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';
import { isElementEdit } from '#client/utils/socket/editedElementIds.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import type { electronStoreRehydrated } from '#common/electron/electronActions.ts';
import { ELECTRON_STORE_REHYDRATED } from '#common/electron/electronConstants.ts';
import type { HostMessages } from '../host/hostTypes.ts';
import { mainLogger } from '../mainLogger.ts';

function sendToWindow(messages: HostMessages, action: AppAction) {
  try {
    messages.sendRemoteAction({ ...action, mainProcess: true });
  } catch (error) {
    mainLogger.error(`An error occurred while sending a remote action of type ${action.type}.`);
    // Only the names of the action's fields are logged: their values may be tokens or what people wrote.
    mainLogger.error('The action responsible was:', Object.keys(action));
    // Thrown on, so next is not reached: the shell's store does not take an action that could not
    // be sent.
    throw error;
  }
}

/** The shell's half of the mirror: no action goes back to the side that it came from. */
export const remoteStoreMainMiddleware =
  (messages: HostMessages): AppMiddleware =>
  ({ dispatch, getState }) => {
    // Counts the window's element edits that have arrived since the last rehydration. Each action
    // sent to the window carries the count.
    let editsSeenByShell = 0;
    messages.answerSync('sync-request-state', () => getStateForWindow(getState()));
    messages.on('client-action', (action) => dispatch({ ...(action as AppAction), clientProcess: true }));

    return (next) => (action) => {
      if (isAction<ReturnType<typeof electronStoreRehydrated>>(action, ELECTRON_STORE_REHYDRATED)) {
        storeDeviceId(action.deviceId);
        editsSeenByShell = 0;
      }
      if (!action.clientProcess) sendToWindow(messages, { ...action, editsSeenByShell });
      else if (isElementEdit(action)) editsSeenByShell++;
      // Comes last, so that actions dispatched while this one is handled already carry the new
      // count, and reach the window after it.
      return next(action);
    };
  };
