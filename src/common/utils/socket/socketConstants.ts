export const LIVE_ACTIVITY_SUFFIX = '-LIVE';
export const PERSONAL_CHANNEL_SUFFIX = '-PERSONAL';

/** The namespace of the second connection, which carries cursors and strokes. */
export const COLLABORATION_NAMESPACE = '/collaboration';

export const SOCKET_EVENT_NAMES = {
  CONNECT: 'connect',
  DISCONNECT: 'disconnect',
  ACTION: 'action',
  ACTION_PIECE: 'action-piece',
  LATE_ANSWER: 'late-answer',
  UPDATE_CHANNELS: 'update-channels',
  CONNECT_ERROR: 'connect_error',
  ERROR: 'error',
  JOIN_ROOM: 'join-room',
  LEAVE_ROOM: 'leave-room',
} as const;

export const SOCKET_SERVER_EVENT_NAMES = {
  CONNECTION: 'connection',
} as const;

/** The status of an edit of something that the service does not know. Its creation may be on its way from another window. */
export const UNKNOWN_ELEMENT = 503;

/** The status of an edit that is worth sending again later: for now the service cannot write anything. */
export const INSUFFICIENT_STORAGE = 507;

/** The code that such an answer has when the edit comes from the future, as the service's clock sees it. */
export const CLOCKS_APART = 'CLOCKS_APART';

/** The code of the refusal of something new whose id only somebody else may give. */
export const FOREIGN_ID = 'FOREIGN_ID';

/** The time between two pings of the service, in ms. */
export const DEFAULT_SOCKET_INTERVAL = 25_000;
/** How long a ping may go unanswered, in ms. */
export const DEFAULT_SOCKET_TIMEOUT = 20_000;

/** In bytes, of a long action that is sent in pieces. */
export const MAX_PIECE_SIZE = 256_000;
