import { throttle } from 'es-toolkit/compat';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
import { POPUP_TOGGLE, PopupId } from '../../components/popupPanel/popupConstants.ts';
import { isAnalyticsAllowed } from '../analyticsConsent.ts';
import type { AnalyticsEventType } from '../analyticsEventTypes.ts';
import { amplitudeService } from './amplitudeService.ts';
import { markAsSent, takeTurn } from './rateLimit.ts';

const THROTTLED_EVENT_DELAY = HOUR;
const ACTION_TYPE_LIMIT = 4 * HOUR;

function trackRateLimited(actionType: string, eventType: AnalyticsEventType) {
  if (isAnalyticsAllowed() && takeTurn(actionType, ACTION_TYPE_LIMIT)) amplitudeService.sendEvent({ eventType });
}

const trackThrottled = throttle(trackRateLimited, THROTTLED_EVENT_DELAY);

function trackCreation(action: AppAction) {
  if (action.isUndo || action.isRedo) return;
  const eventProperties = { elementType: prop('elementType', action), creationSource: prop('creationSource', action) };
  amplitudeService.sendEvent({ eventType: 'Created element', eventProperties });
}

function trackPopupToggle(action: AppAction) {
  if (prop('popupId', action) === PopupId.NOTIFICATIONS)
    amplitudeService.sendEvent({ eventType: 'Toggled notifications' });
}

/** An event names what was done and takes nothing else from the action, which holds people's content. */
const TRACKERS: Partial<Record<string, (action: AppAction) => void>> = {
  [USER_NAVIGATE]: ({ type }) => trackRateLimited(type, 'Opened board'),
  [ELEMENT_UPDATE]: ({ type }) => trackThrottled(type, 'Edited element'),
  [ELEMENT_MOVE_MULTI]: ({ type }) => trackThrottled(type, 'Moved elements'),
  [ELEMENT_MOVE_AND_UPDATE]: ({ type }) => trackThrottled(type, 'Moved and edited element'),
  [ELEMENT_CREATE]: trackCreation,
  [POPUP_TOGGLE]: trackPopupToggle,
};

export function trackAction(action: AppAction) {
  for (const member of flattenBatch(action)) TRACKERS[member.type]?.(member);
}

/** The start of the page already says that the user has come. */
export const startActionTracking = () => markAsSent(USER_NAVIGATE);

export const stopActionTracking = () => trackThrottled.cancel();
