import type { AppAction } from '#common/actions/actionTypes.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { TOOLTIP_HIDE, TOOLTIP_SHOW } from '../components/tooltips/tooltipConstants.ts';
import { ATTACHMENT_SET_DATA, ATTACHMENT_UPLOAD_PROGRESS } from '../element/attachments/attachmentActions.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { logger } from '../logger/logger.ts';
import { shouldSyncAction } from '../utils/socket/prepareActionForServer.ts';
import { SocketErrorNoticeId } from '../utils/socket/socketConstants.ts';
import { openSocketErrorNotice } from '../utils/socket/socketErrorActions.ts';
import { ONBOARDING_ADD_LISTENER, ONBOARDING_SET_STEP } from '../workspace/onboarding/onboardingConstants.ts';
import { createCrossingEdits } from './crossingEdits.ts';
import type { AppMiddleware } from './storeTypes.ts';

const FAILURE_MESSAGE = 'Failed to send action to main process';

/** Actions that come very often or carry a picture or functions, and mean nothing outside this page. */
const WINDOW_ONLY_TYPES = new Set([
  TOOLTIP_SHOW,
  TOOLTIP_HIDE,
  ATTACHMENT_SET_DATA,
  ATTACHMENT_UPLOAD_PROGRESS,
  ONBOARDING_ADD_LISTENER,
  ONBOARDING_SET_STEP,
]);

const log = logger.createChannel('electron');

const isForShell = ({ type, mainProcess, clientProcess }: AppAction) =>
  !mainProcess && !clientProcess && !WINDOW_ONLY_TYPES.has(type);

/** The window's half of the mirror. It stands last, so the shell gets each action with all its stamps. */
export const remoteStoreMiddleware =
  (bridge: DesktopIntegration): AppMiddleware =>
  ({ dispatch, getState }) => {
    const crossing = createCrossingEdits();
    bridge.registerRemoteListener((_event, action) => dispatch(action));

    function sendToShell(action: AppAction) {
      try {
        bridge.sendClientAction(action);
        crossing.noteSent(action);
      } catch (error) {
        log.error(FAILURE_MESSAGE, error);
        // An edit that the shell has not received will never be saved, though the user is about to see it.
        if (shouldSyncAction(action))
          dispatch(openSocketErrorNotice(SocketErrorNoticeId.ACTION_FAILURE, FAILURE_MESSAGE));
      }
    }

    return (next) => (action) => {
      if (isForShell(action)) sendToShell(action);
      if (action.editsSeenByShell === undefined) return next(action);

      const elementsBefore = getElements(getState());
      const crossed = crossing.getUnseen(action.editsSeenByShell);
      const result = next(action);
      // The shell, and so the service, has the crossed edits after its own action. Repeated, they are last here too.
      if (getElements(getState()) !== elementsBefore) for (const edit of crossed) next(edit);
      return result;
    };
  };
