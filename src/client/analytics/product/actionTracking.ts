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

/** These events are sent under the limits of their type, unless they come in a batch. */
const LIMITED_EVENTS: Partial<Record<string, { eventType: AnalyticsEventType; track: typeof trackRateLimited }>> = {
  [USER_NAVIGATE]: { eventType: 'Opened board', track: trackRateLimited },
  [ELEMENT_UPDATE]: { eventType: 'Edited element', track: trackThrottled },
  [ELEMENT_MOVE_MULTI]: { eventType: 'Moved elements', track: trackThrottled },
  [ELEMENT_MOVE_AND_UPDATE]: { eventType: 'Moved and edited element', track: trackThrottled },
};

/** An event names what was done and takes nothing else from the action, which holds people's content. */
const TRACKERS: Partial<Record<string, (action: AppAction) => void>> = {
  [ELEMENT_CREATE]: trackCreation,
  [POPUP_TOGGLE]: trackPopupToggle,
};

export function trackAction(action: AppAction) {
  for (const member of flattenBatch(action)) {
    const limited = LIMITED_EVENTS[member.type];
    if (!limited) TRACKERS[member.type]?.(member);
    else if (member === action) limited.track(action.type, limited.eventType);
    else amplitudeService.sendEvent({ eventType: limited.eventType });
  }
}

/** The start of the page already says that the user has come. */
export const startActionTracking = () => markAsSent(USER_NAVIGATE);

export const stopActionTracking = () => trackThrottled.cancel();
