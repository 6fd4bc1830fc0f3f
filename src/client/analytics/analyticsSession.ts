import type { AppAction } from '#common/actions/actionTypes.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { getFullName, getUserEmail, getUserExperiments } from '#common/users/utils/userPropertyUtils.ts';
import { isOwnLogoutAction } from '../auth/authUtils.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { isPlatformPwa } from '../platform/platformDetailsUtils.ts';
import { getApplicationPlatformSelector, getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import type { RootState } from '../store/storeTypes.ts';
import { CURRENT_USER_SET, CURRENT_USER_SET_GUEST } from '../user/currentUserConstants.ts';
import {
  getCurrentUser,
  getCurrentUserId,
  getCurrentUserIsGuest,
  isCurrentUserAvailable,
} from '../user/currentUserSelector.ts';
import { getRollbar } from './errorReporting.ts';
import { GUEST_ID, pageClients } from './pageClients.ts';
import { startActionTracking, stopActionTracking, trackAction } from './product/actionTracking.ts';
import { amplitudeService } from './product/amplitudeService.ts';
import { getDesktopSighting, sendChatEvents } from './supportChat/chatEvents.ts';
import { intercomService } from './supportChat/intercomService.ts';

/** A user's id begins with the second of its making, in eight hexadecimal digits. */
const getCreationSecond = (userId: string) => Number.parseInt(userId.slice(0, 8), 16);

function identifyUser(state: RootState) {
  const user = getCurrentUser(state);
  const userId = getCurrentUserId(state);
  const experiments = getUserExperiments(user);
  const hasLocalCache = experiments.includes(ExperimentId.clientLocalCache);

  amplitudeService.setUser(userId);
  amplitudeService.setUserProperties({
    EXPERIMENTS: experiments,
    ...(hasLocalCache && { FEATURE: { CLIENT_LOCAL_CACHE: true } }),
  });
  void getNativePlugin('NewRelicCapacitorPlugin')?.setUserId({ userId });
  void getNativePlugin('IntercomPlugin')?.initialiseIntercom({ userId });
  intercomService.boot({
    user_id: userId,
    created_at: getCreationSecond(userId),
    email: getUserEmail(user),
    name: getFullName(user),
    res_width: globalThis.screen?.availWidth,
    res_height: globalThis.screen?.availHeight,
    experiments,
    ...getDesktopSighting(state),
    ...(isPlatformPwa(getPlatformDetailsSelector(state)) && { 'has-used-PWA': true }),
  });
  getRollbar()?.configure({
    payload: { person: { id: userId }, custom: { applicationPlatform: getApplicationPlatformSelector(state) } },
  });
}

function identify(state: RootState) {
  if (isCurrentUserAvailable(state)) identifyUser(state);
  else if (getCurrentUserIsGuest(state)) intercomService.boot();
}

/** Looks for no consent: the page clients go on by themselves, and must not go on naming the user. */
function forgetUser() {
  stopActionTracking();
  amplitudeService.setUser(null);
  void getNativePlugin('NewRelicCapacitorPlugin')?.setUserId({ userId: GUEST_ID });
  pageClients.newrelic?.setUserId(GUEST_ID);
  intercomService.shutdown();
  pageClients.Rollbar?.configure({ payload: { person: { id: null } } });
}

const sendInstallation = () => amplitudeService.sendEvent({ eventType: 'Installed PWA' });

/** Lasts from the consent until it is taken back. Each state is the one right after the action. */
export const analyticsSession = {
  start(state: RootState) {
    amplitudeService.initialise();
    startActionTracking();
    identify(state);
    globalThis.addEventListener?.('appinstalled', sendInstallation);
  },

  handleAction(action: AppAction, state: RootState) {
    sendChatEvents(action, state);
    if (isOwnLogoutAction(action)) return forgetUser();
    if (action.remote) return;

    trackAction(action);
    if (action.type === CURRENT_USER_SET || action.type === CURRENT_USER_SET_GUEST) identify(state);
  },

  stop() {
    forgetUser();
    globalThis.removeEventListener?.('appinstalled', sendInstallation);
  },
};
