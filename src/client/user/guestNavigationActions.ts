import { canGiveFeedback, isFullAccess } from '#common/permissions/permissionUtil.ts';
import { REGISTRATION_ENTRY_POINTS } from '#common/users/userConstants.ts';
import {
  PUBLIC_EDIT_REGISTRATION_ONBOARDING,
  PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING,
} from '#common/users/userEducationConstants.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { buildAppRegisterOverlayUrl } from '../auth/registrationUtils.ts';
import { triggerBackgroundPulseCssAnimation } from '../components/animations/triggerBackgroundPulseCssAnimation.ts';
import { getIsModalOpen } from '../components/modal/modalSelector.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { isPlatformIframe } from '../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector, selectIsMobileAppMode } from '../platform/platformSelector.ts';
import { navigateToUrl, openLink } from '../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { getLocation } from '../routing/routingSelector.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { getUnconstrainedPermissions } from '../utils/permissions/permissionsSelector.ts';
import { getCurrentUserIsGuest } from './currentUserSelector.ts';

const PERMISSION_TOAST = '.BoardPermissionToast';
const SUPPRESSION_TIME = 100;
/** The prompt waits, so that the same click can open a modal first. */
const PROMPT_DELAY = 200;

const EDITOR_SIGN_UP = {
  registrationEntryPoint: REGISTRATION_ENTRY_POINTS.PUBLIC_EDIT_REGISTRATION,
  onboarding: PUBLIC_EDIT_REGISTRATION_ONBOARDING,
};
const COMMENTER_SIGN_UP = {
  registrationEntryPoint: REGISTRATION_ENTRY_POINTS.PUBLISHED_REGISTRATION,
  onboarding: PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING,
};

let disableGuestRegistration = false;

/** For a popup's `onToggle`: the click that closes the popup is no attempt to work on the board. */
export function setTemporarilyDisableGuestRegistrationForm(isOpen: boolean) {
  if (isOpen) return;
  disableGuestRegistration = true;
  const enableSoon = () =>
    setTimeout(() => {
      disableGuestRegistration = false;
    }, SUPPRESSION_TIME);
  if (!document.body.matches(':active')) return void enableSoon();
  // A popup closes at the press, and the click comes only with the release. A finger that scrolls ends without one.
  for (const end of ['pointerup', 'pointercancel']) {
    window.addEventListener(end, enableSoon, { once: true, capture: true });
  }
}

/**
 * Opens the sign-up overlay, which leads back to the current board. An embedded page must not show it, so that opens a new
 * window, and only for a guest who has asked.
 */
export const openGuestSignUp =
  ({ isAsked = false } = {}): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const location = getLocation(state);
    if (location?.pathname === ROUTE_PATHS.APP_REGISTER) return;

    const signUp = isFullAccess(getUnconstrainedPermissions(state)) ? EDITOR_SIGN_UP : COMMENTER_SIGN_UP;
    const origin = { currentBoardId: getCurrentBoardId(state), locationQuery: location?.query };
    const url = buildAppRegisterOverlayUrl({ ...signUp, ...origin });
    if (!isPlatformIframe(getPlatformDetailsSelector(state))) dispatch(navigateToUrl(url));
    else if (isAsked) dispatch(openLink(url, { newTab: true }));
  };

/** Asks a guest to sign up, on a board where an account could edit or comment. A right click that opens a menu does not. */
export const showGuestAppRegistrationForm =
  (rightClick?: Event): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const state = getState();
    if (disableGuestRegistration || !getCurrentUserIsGuest(state)) return;
    if (selectIsMobileAppMode(state) && document.querySelector(PERMISSION_TOAST))
      return triggerBackgroundPulseCssAnimation(PERMISSION_TOAST);

    const permissions = getUnconstrainedPermissions(state);
    if (!canGiveFeedback(permissions)) return;

    await delay(PROMPT_DELAY);
    // The browser's menu is prevented where there is one of our own.
    if (rightClick?.defaultPrevented) return;
    const location = getLocation(getState());
    // The click may have led elsewhere, or been the second of a double click.
    if (getIsModalOpen(getState()) || location?.pathname !== getLocation(state)?.pathname) return;

    dispatch(openGuestSignUp());
  };
