import { SECOND } from '#common/utils/timeUtil.ts';

export const SOCKET_CONNECT = 'SOCKET_CONNECT';
export const SOCKET_INTERRUPTION = 'SOCKET_INTERRUPTION';
export const SOCKET_DISCONNECT = 'SOCKET_DISCONNECT';
export const SOCKET_STORAGE_CHANGED = 'SOCKET_STORAGE_CHANGED';
export const SOCKET_CLOCKS_CHANGED = 'SOCKET_CLOCKS_CHANGED';
export const SOCKET_SILENCE_CHANGED = 'SOCKET_SILENCE_CHANGED';
export const SOCKET_FORCE_CONNECT = 'SOCKET_FORCE_CONNECT';
export const SOCKET_FORCE_DISCONNECT = 'SOCKET_FORCE_DISCONNECT';
export const SOCKET_SAVE_CHECK = 'SOCKET_SAVE_CHECK';
export const SOCKET_SAVE_CHECK_PASSED = 'SOCKET_SAVE_CHECK_PASSED';
export const SOCKET_LOST_TEXTS_CHANGED = 'SOCKET_LOST_TEXTS_CHANGED';
export const CHANNELS_UPDATED = 'CHANNELS_UPDATED';

export const SocketConnectionStatus = {
  CONNECTED: 'CONNECTED',
  INTERRUPTED: 'INTERRUPTED',
  DISCONNECTED: 'DISCONNECTED',
} as const;
export type SocketConnectionStatus = keyof typeof SocketConnectionStatus;

/** Why the next connection will be made. */
export const SocketReconnectionMode = {
  APP_LOAD: 'APP_LOAD',
  CONNECTION_LOST: 'CONNECTION_LOST',
  REHYDRATION: 'REHYDRATION',
  APP_WAKE: 'APP_WAKE',
} as const;
export type SocketReconnectionMode = keyof typeof SocketReconnectionMode;

export const SocketErrorNoticeId = {
  NO_CHANNELS: 'NO_CHANNELS',
  ACTION_FAILURE: 'ACTION_FAILURE',
  INSUFFICIENT_STORAGE: 'INSUFFICIENT_STORAGE',
  CLOCKS_APART: 'CLOCKS_APART',
  ACTION_LIMIT_EXCEEDED: 'ACTION_LIMIT_EXCEEDED',
  LOST_TEXT: 'LOST_TEXT',
} as const;
export type SocketErrorNoticeId = keyof typeof SocketErrorNoticeId;

/** How long an interruption lasts before it counts as a disconnection. */
export const SOCKET_DISCONNECT_TIMEOUT = 10 * SECOND;
/** How long the connection may be away before the window says so at its edge. */
export const SOCKET_INTERRUPTION_TIMEOUT = 10 * SECOND;
/** How long a sent edit may wait, with nothing else coming either, before the window says so. */
export const SOCKET_SILENCE_TIMEOUT = 10 * SECOND;
export const SOCKET_ACKNOWLEDGEMENT_TIMEOUT = 30 * SECOND;
export const MAX_SOCKET_EMIT_RETRIES = 5;
/** The time between further retries, while the service has no room to store anything, or another day. */
export const INSUFFICIENT_STORAGE_DELAY = 10 * SECOND;
