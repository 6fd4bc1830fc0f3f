import {
  LIVE_COLLABORATION_SOCKET_CONNECT,
  LIVE_COLLABORATION_SOCKET_DISCONNECT,
  LIVE_COLLABORATION_SOCKET_UPDATE_CHANNEL,
} from './liveCollaborationConstants.ts';

/** `channel` is the id of a board. */
export const liveCollaborationSocketConnect = ({ channel, userId }: { channel: string; userId: string }) =>
  ({ type: LIVE_COLLABORATION_SOCKET_CONNECT, channel, userId }) as const;

export const liveCollaborationSocketDisconnect = () => ({ type: LIVE_COLLABORATION_SOCKET_DISCONNECT }) as const;

export const liveCollaborationSocketUpdateChannel = (channel: string) =>
  ({ type: LIVE_COLLABORATION_SOCKET_UPDATE_CHANNEL, channel }) as const;

export type LiveCollaborationSocketAction = ReturnType<
  | typeof liveCollaborationSocketConnect
  | typeof liveCollaborationSocketDisconnect
  | typeof liveCollaborationSocketUpdateChannel
>;
