import { useEffect, useRef } from 'react';
import { isFeedbackOnlyAccess, isFullAccess, isOwner } from '#common/permissions/permissionUtil.ts';
import { sendAmplitudeEvent } from '../../analytics/analyticsGateway.ts';
import { getShowMandatoryCookieBanner, isOneTrustInitialised } from '../../app/oneTrust/oneTrustSelectors.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getUrlPermissionId } from '../../routing/routingSelector.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest, getInitialisationLastViewedBoardId } from '../../user/currentUserSelector.ts';
import { getUnconstrainedPermissions } from '../../utils/permissions/permissionsSelector.ts';

function convertPermissionValueToText(value: number) {
  if (isFullAccess(value)) return 'Edit';
  return isFeedbackOnlyAccess(value) ? 'Feedback' : 'Read only';
}

const isReady = (state: RootState) =>
  Boolean(getUnconstrainedPermissions(state)) && isOneTrustInitialised(state) && !getShowMandatoryCookieBanner(state);

function sendArrival(state: RootState) {
  const permissions = getUnconstrainedPermissions(state);
  const isGuest = getCurrentUserIsGuest(state);
  const isReturning = getCurrentBoardId(state) === getInitialisationLastViewedBoardId(state);
  if (!isGuest && (!getUrlPermissionId(state) || isReturning || isOwner(permissions))) return;

  sendAmplitudeEvent({
    eventType: `${isGuest ? 'Guest' : 'User'} arrived at public board`,
    eventProperties: { permission: convertPermissionValueToText(permissions) },
  });
}

/** Counts a visit through a published link, once the rights on the first board are known and the visitor was asked. */
export function PermissionAnalyticsOnInitialisation() {
  const { getState } = useAppStore();
  const ready = useAppSelector(isReady);
  const isDone = useRef(false);

  useEffect(() => {
    if (!ready || isDone.current) return;
    isDone.current = true;
    sendArrival(getState());
  }, [ready, getState]);

  return null;
}
