import type { StoredText } from '#common/elements/writtenTexts.ts';
import type { ChannelsUpdate } from '#common/utils/socket/socketTypes.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import {
  CHANNELS_UPDATED,
  SOCKET_CLOCKS_CHANGED,
  SOCKET_CONNECT,
  SOCKET_DISCONNECT,
  SOCKET_FORCE_CONNECT,
  SOCKET_FORCE_DISCONNECT,
  SOCKET_INTERRUPTION,
  SOCKET_LOST_TEXTS_CHANGED,
  SOCKET_SAVE_CHECK,
  SOCKET_SAVE_CHECK_PASSED,
  SOCKET_SILENCE_CHANGED,
  SOCKET_STORAGE_CHANGED,
} from './socketConstants.ts';

export const socketConnect = (timestamp = getCurrentTime()) => ({ type: SOCKET_CONNECT, timestamp }) as const;

export const socketInterruption = (timestamp = getCurrentTime()) => ({ type: SOCKET_INTERRUPTION, timestamp }) as const;

export const socketDisconnect = (timestamp = getCurrentTime()) => ({ type: SOCKET_DISCONNECT, timestamp }) as const;

/** Whether the service has run out of room to store edits. */
export const socketStorageChanged = (isFull: boolean) => ({ type: SOCKET_STORAGE_CHANGED, isFull }) as const;

/** Whether edits wait because the service counts another day than this device. */
export const socketClocksChanged = (areApart: boolean) => ({ type: SOCKET_CLOCKS_CHANGED, areApart }) as const;

/** Whether a sent edit waits on a line by which nothing comes any more. */
export const socketSilenceChanged = (isSilent: boolean) => ({ type: SOCKET_SILENCE_CHANGED, isSilent }) as const;

/** The texts that have been refused so far. Their author is told of them once all else is sent. */
export const lostTextsChanged = (lostTexts: StoredText[]) => ({ type: SOCKET_LOST_TEXTS_CHANGED, lostTexts }) as const;

export const socketForceConnect = () => ({ type: SOCKET_FORCE_CONNECT }) as const;

export const socketForceDisconnect = () => ({ type: SOCKET_FORCE_DISCONNECT }) as const;

/** Unless it is for this tab only, edits that other tabs have stored go out as well. */
export const saveCheckAsked = (checkId: string, { isThisTabOnly = false } = {}) =>
  ({ type: SOCKET_SAVE_CHECK, checkId, isThisTabOnly }) as const;
export const saveCheckPassed = (checkId: string) => ({ type: SOCKET_SAVE_CHECK_PASSED, checkId }) as const;

export type SaveCheckQuestion = ReturnType<typeof saveCheckAsked>;
export type SaveCheckAction = SaveCheckQuestion | ReturnType<typeof saveCheckPassed>;

export type LostTextsAction = ReturnType<typeof lostTextsChanged>;

export const channelsUpdated = ({ joined, left, boardChannels = [] }: ChannelsUpdate & { boardChannels?: string[] }) =>
  ({ type: CHANNELS_UPDATED, joined, left, boardChannels }) as const;

export type ChannelsUpdatedAction = ReturnType<typeof channelsUpdated>;

export type SocketConnectionAction =
  | ReturnType<
      | typeof socketConnect
      | typeof socketInterruption
      | typeof socketDisconnect
      | typeof socketStorageChanged
      | typeof socketClocksChanged
      | typeof socketSilenceChanged
    >
  | ChannelsUpdatedAction;
