import {
  AUTOUPDATE_CHECK_COMPLETE,
  AUTOUPDATE_CHECK_START,
  AUTOUPDATE_DOWNLOAD_COMPLETE,
  AUTOUPDATE_DOWNLOAD_PROGRESS,
  AUTOUPDATE_DOWNLOAD_START,
  AUTOUPDATE_ERROR,
  AUTOUPDATE_FORCE_POLL,
  AUTOUPDATE_UPDATE_INSTALL,
  ELECTRON_APP_CLOSE_MESSAGE_CLEAR,
  ELECTRON_APP_CLOSE_MESSAGE_SET,
  ELECTRON_APP_SLEEP,
  ELECTRON_APP_WAKE,
  ELECTRON_STORE_REHYDRATED,
  TOGGLE_SPELL_CHECK,
} from './electronConstants.ts';

/** `percent` runs from 0 to 100. */
export type AutoUpdateProgress = { percent: number; [other: string]: number };

/** What would be lost by closing the window now. */
export type CloseMessage = { type: string; title: string; message: string };

export const toggleSpellCheck = (status: boolean) => ({ type: TOGGLE_SPELL_CHECK, status }) as const;

export const autoUpdateCheckForUpdates = () => ({ type: AUTOUPDATE_CHECK_START }) as const;
export const autoUpdateCheckComplete = () => ({ type: AUTOUPDATE_CHECK_COMPLETE }) as const;
export const autoUpdateAvailable = () => ({ type: AUTOUPDATE_DOWNLOAD_START }) as const;
export const autoUpdateProgress = (progress: AutoUpdateProgress) =>
  ({ type: AUTOUPDATE_DOWNLOAD_PROGRESS, progress }) as const;
export const autoUpdateComplete = (version: string) => ({ type: AUTOUPDATE_DOWNLOAD_COMPLETE, version }) as const;
export const autoUpdateError = (error: string) => ({ type: AUTOUPDATE_ERROR, error }) as const;
export const autoUpdateInstallUpdate = () => ({ type: AUTOUPDATE_UPDATE_INSTALL }) as const;
export const autoUpdateForcePoll = () => ({ type: AUTOUPDATE_FORCE_POLL }) as const;

export const electronAppSleep = () => ({ type: ELECTRON_APP_SLEEP }) as const;
export const electronAppWake = () => ({ type: ELECTRON_APP_WAKE }) as const;

/** The shell needs the window's device id to sign its emissions, and to know a sign-out that is meant for it. */
export const electronStoreRehydrated = (deviceId: string) => ({ type: ELECTRON_STORE_REHYDRATED, deviceId }) as const;

export const electronSetCloseMessage = ({
  messageType = 'warning',
  ...fields
}: Omit<CloseMessage, 'type'> & { messageType?: string }) =>
  ({ ...fields, type: ELECTRON_APP_CLOSE_MESSAGE_SET, messageType }) as const;
export const electronClearCloseMessage = () => ({ type: ELECTRON_APP_CLOSE_MESSAGE_CLEAR }) as const;

export type ElectronAction = ReturnType<
  | typeof toggleSpellCheck
  | typeof autoUpdateCheckForUpdates
  | typeof autoUpdateCheckComplete
  | typeof autoUpdateAvailable
  | typeof autoUpdateProgress
  | typeof autoUpdateComplete
  | typeof autoUpdateError
  | typeof electronSetCloseMessage
  | typeof electronClearCloseMessage
>;
