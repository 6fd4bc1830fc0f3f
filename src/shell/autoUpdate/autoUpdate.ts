/*
 * Turns the updater's events into store actions, and decides when to check, download and install.
 * The handlers share two facts: whether a download is running, and which version was downloaded
 * last. A check that finds a newer version starts the download, and a finished download can be
 * installed when the application quits. With each download it also asks whether the running
 * version is safe, and opens a popup if it is not.
 */
import { togglePopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import type { AppStore } from '#client/store/createAppStore.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { validateAppVersionIsSafe } from '#client/utils/versionService.ts';
import { electronAppVersionSelector } from '#client/version/electronUpdateSelector.ts';
import {
  autoUpdateAvailable,
  autoUpdateCheckComplete,
  autoUpdateCheckForUpdates,
  autoUpdateComplete,
  autoUpdateError,
  autoUpdateProgress,
} from '#common/electron/electronActions.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { isNewerVersion } from '#common/utils/versionNumbers.ts';
import type { HostUpdater } from '../host/updater/updaterTypes.ts';
import { mainLogger } from '../mainLogger.ts';

export const AUTOUPDATE_POLL_INTERVAL = 30 * MINUTE;

type Store = Pick<AppStore, 'dispatch' | 'getState'>;

const isUpdateRequiredShown = popupOpenSelector(PopupId.ELECTRON_UPDATE_REQUIRED);

async function requireUpdateIfUnsafe({ dispatch, getState }: Store) {
  const version = electronAppVersionSelector(getState());
  // Without a known version the service is not asked and nothing is required.
  if (!version || (await validateAppVersionIsSafe(version))) return;
  // The action is a toggle, so a second one would close the popup that a former release opened.
  // The state is read again here because it may have changed during the wait.
  if (!isUpdateRequiredShown(getState())) dispatch(togglePopup(PopupId.ELECTRON_UPDATE_REQUIRED, null));
}

/** Looks for a newer release now and every half hour, downloads it unasked, and tells the store how that goes. */
export function initAutoUpdate(store: Store, updater: HostUpdater) {
  const { dispatch } = store;
  let isDownloading = false;
  let downloadedVersion: string | undefined;
  // Starting at 0 leaves out progress below half a per cent: 0.4 rounds to 0 and is not reported.
  let lastPercent = 0;

  // A rejection is only logged here. The store learns of a failure through the "error" event.
  const check = (failureText: string) => void updater.check().catch((error) => mainLogger.info(failureText, error));

  updater.on('checking-for-update', () => {
    // A check during a download, or with one ready to install, must not replace that status with
    // "checking".
    if (!isDownloading && !downloadedVersion) dispatch(autoUpdateCheckForUpdates());
  });

  updater.on('update-not-available', () => {
    isDownloading = false;
    dispatch(autoUpdateCheckComplete());
  });

  updater.on('update-available', ({ version }) => {
    if (isDownloading) return;
    // The status is "ready" again, also after a failed check: "Retry" would else never lead to "Install update".
    if (downloadedVersion && !isNewerVersion(version, downloadedVersion)) return dispatch(autoUpdateCheckComplete());

    mainLogger.info('update-available: starting download', version);
    // Set before the download is started, so that an event raised during that call already finds
    // it.
    isDownloading = true;
    dispatch(autoUpdateAvailable());
    updater.download().catch((error) => mainLogger.info('Failed to download update', error));
    void requireUpdateIfUnsafe(store);
  });

  updater.on('download-progress', (progress) => {
    const percent = Math.round(progress.percent);
    if (percent === lastPercent) return;
    lastPercent = percent;
    dispatch(autoUpdateProgress(progress));
  });

  updater.on('update-downloaded', ({ version }) => {
    isDownloading = false;
    downloadedVersion = version;
    dispatch(autoUpdateComplete(version));
  });

  // The downloaded version is kept: after 2.0.0 has arrived, a failed check still leaves it to be
  // installed at quitting.
  updater.on('error', (error) => {
    isDownloading = false;
    dispatch(autoUpdateError(String(error)));
  });

  const { autoUpdateConfig } = getClientConfig();
  if (autoUpdateConfig) updater.setFeed(autoUpdateConfig);
  // Comes after the listeners and the feed are set, so no event of the first check is missed.
  check('Failed to check update');
  // A poll is skipped while a download runs, and the timer alone does not keep the process alive.
  setInterval(() => isDownloading || check('Failed to check update on interval'), AUTOUPDATE_POLL_INTERVAL).unref();

  return {
    onActivation: () => check('Failed to check update on activation'),
    onAppQuit() {
      // While a newer version is still arriving, the older one is not installed either.
      if (downloadedVersion && !isDownloading) updater.install();
    },
  };
}
