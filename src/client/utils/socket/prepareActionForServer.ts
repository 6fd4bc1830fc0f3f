import type { AppAction } from '#common/actions/actionTypes.ts';
import { isBatchAction } from '#common/actions/batchActions.ts';
import type { PreparedServerAction } from '#common/utils/socket/socketTypes.ts';
import { getDeviceId } from '../../device/deviceService.ts';
import { getSessionId } from '../../device/deviceSessionService.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getClientIdSelector, getClientTickSelector } from '../../user/clientDataSelector.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';

export const shouldSyncAction = (action: AppAction): boolean =>
  Boolean(action.sync) || (isBatchAction(action) && action.payload.some(shouldSyncAction));

/** The action as the service takes it: signed by the current user, and without what only this client needs. */
export function prepareActionForServer(
  state: RootState,
  action: AppAction & { initialMeasurements?: unknown },
): PreparedServerAction {
  const { undoRedoAction, transactionId, isUndo, isRedo, initialMeasurements, mainProcess, clientProcess, ...fields } =
    action;

  return {
    ...fields,
    ...(transactionId && transactionId > 0 && { step: transactionId }),
    ...((isUndo || isRedo) && { isReplay: true }),
    ...(isBatchAction(action) && {
      sync: true,
      payload: action.payload.filter(shouldSyncAction).map((member) => prepareActionForServer(state, member)),
    }),
    user: {
      _id: getCurrentUserId(state),
      clientId: getClientIdSelector(state),
      clientTick: getClientTickSelector(state),
    },
    deviceId: getDeviceId(),
    sessionId: getSessionId(),
  };
}
