export const VISIBLE_CONNECTION_STATUS_CHANGED = 'VISIBLE_CONNECTION_STATUS_CHANGED';
export const VISIBLE_CONNECTION_STATE_TIMEOUT = 'VISIBLE_CONNECTION_STATE_TIMEOUT';

/** What the user is told of the connection. It is calmer than the socket's own status. */
export const VisibleConnectionStatus = {
  connected: 'connected',
  /** No connection is expected: nobody is signed in. */
  idle: 'idle',
  disconnected: 'disconnected',
  connecting: 'connecting',
  interrupted: 'interrupted',
} as const;
export type VisibleConnectionStatus = keyof typeof VisibleConnectionStatus;
