/*
 * Carries the store's update actions to the updater: one installs and restarts, another checks at
 * once. It also remembers that an update was required, and opens the popup again when a page has
 * taken over the store.
 */
import { openPopup, type togglePopup } from '#client/components/popupPanel/popupActions.ts';
import { POPUP_TOGGLE, PopupId } from '#client/components/popupPanel/popupConstants.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import {
  AUTOUPDATE_FORCE_POLL,
  AUTOUPDATE_UPDATE_INSTALL,
  ELECTRON_STORE_REHYDRATED,
} from '#common/electron/electronConstants.ts';
import type { HostUpdater } from '../host/updater/updaterTypes.ts';
import { mainLogger } from '../mainLogger.ts';

const requiresUpdate = (action: AppAction) =>
  isAction<ReturnType<typeof togglePopup>>(action, POPUP_TOGGLE) && action.popupId === PopupId.ELECTRON_UPDATE_REQUIRED;

export const autoUpdateMiddleware =
  (updater: HostUpdater): AppMiddleware =>
  ({ dispatch }) => {
    // Never goes back to false: closing the popup does not lift the requirement.
    let isUpdateRequired = false;

    return (next) => (action) => {
      // The action goes on first, so the popup below is opened on the state that the rehydration
      // left.
      const result = next(action);
      isUpdateRequired ||= requiresUpdate(action);

      if (action.type === AUTOUPDATE_UPDATE_INSTALL) updater.quitAndInstall();
      if (action.type === AUTOUPDATE_FORCE_POLL) {
        updater.check().catch((error) => mainLogger.info('Failed to check update', error));
      }
      // A page starts without popups, and the first check is often quicker than the first page.
      if (action.type === ELECTRON_STORE_REHYDRATED && isUpdateRequired) {
        // This dispatch passes through the whole middleware chain anew, unlike next.
        dispatch(openPopup(PopupId.ELECTRON_UPDATE_REQUIRED, null));
      }
      return result;
    };
  };
