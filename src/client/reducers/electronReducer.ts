/*
 * Tracks the desktop app's settings, the progress of its updates and the message shown on closing.
 * The update status moves with the actions of the updater, while a second field remembers where an
 * empty check must return to. The close message is set and cleared by the page, and also goes when
 * a new page connects.
 */
import { Map as ImMap, type MapOf } from 'immutable';
import type { AutoUpdateProgress, CloseMessage, ElectronAction } from '#common/electron/electronActions.ts';
import {
  AUTOUPDATE_CHECK_COMPLETE,
  AUTOUPDATE_CHECK_START,
  AUTOUPDATE_DOWNLOAD_COMPLETE,
  AUTOUPDATE_DOWNLOAD_PROGRESS,
  AUTOUPDATE_DOWNLOAD_START,
  AUTOUPDATE_ERROR,
  AUTOUPDATE_STATE,
  type AutoUpdateState,
  ELECTRON_APP_CLOSE_MESSAGE_CLEAR,
  ELECTRON_APP_CLOSE_MESSAGE_SET,
  ELECTRON_STORE_REHYDRATED,
  TOGGLE_SPELL_CHECK,
} from '#common/electron/electronConstants.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';

type ElectronFields = {
  spellCheck: boolean;
  autoUpdate: AutoUpdateState;
  appVersion?: string;
  /** The status to which a check returns when it finds nothing. */
  preUpdateStatus: AutoUpdateState;
  autoUpdateProgress?: MapOf<AutoUpdateProgress>;
  closeMessage?: CloseMessage;
};

export type ElectronState = MapOf<ElectronFields>;

/**
 * A function, so that the client config is read when a state is first needed and not when the
 * module loads.
 */
const createInitialState = (): ElectronState =>
  ImMap<ElectronFields>({
    spellCheck: true,
    autoUpdate: AUTOUPDATE_STATE.NONE,
    appVersion: getClientConfig().appVersion,
    preUpdateStatus: AUTOUPDATE_STATE.NONE,
  });

export function electronReducer(
  state = createInitialState(),
  action: ElectronAction | { type: typeof ELECTRON_STORE_REHYDRATED },
): ElectronState {
  switch (action.type) {
    case TOGGLE_SPELL_CHECK:
      return state.set('spellCheck', action.status);
    case AUTOUPDATE_CHECK_START:
      return state.set('autoUpdate', AUTOUPDATE_STATE.CHECKING);
    case AUTOUPDATE_CHECK_COMPLETE:
      // A check passes through CHECKING, then falls back: to NONE at first, to READY once a
      // download has completed. It also replaces an earlier ERROR.
      return state.set('autoUpdate', state.get('preUpdateStatus'));
    case AUTOUPDATE_DOWNLOAD_START:
      return state.set('autoUpdate', AUTOUPDATE_STATE.DOWNLOADING);
    case AUTOUPDATE_DOWNLOAD_PROGRESS:
      // Leaves the status alone and replaces the previous progress as a whole.
      return state.set('autoUpdateProgress', ImMap(action.progress));
    case AUTOUPDATE_DOWNLOAD_COMPLETE:
      // Both fields change together. With `autoUpdate` alone, the next check that finds nothing
      // would take the finished download off offer.
      return state.set('preUpdateStatus', AUTOUPDATE_STATE.READY).set('autoUpdate', AUTOUPDATE_STATE.READY);
    case AUTOUPDATE_ERROR:
      return state.set('autoUpdate', AUTOUPDATE_STATE.ERROR);
    case ELECTRON_APP_CLOSE_MESSAGE_SET: {
      const { messageType = 'warning', ...fields } = action;
      // The spread still contains the action's own `type`, so the message type must come after it.
      return state.set('closeMessage', { ...fields, type: messageType });
    }
    // The view that set the message has gone with the last page, and cannot clear it any more.
    case ELECTRON_STORE_REHYDRATED:
    case ELECTRON_APP_CLOSE_MESSAGE_CLEAR:
      return state.delete('closeMessage');
    default:
      return state;
  }
}
