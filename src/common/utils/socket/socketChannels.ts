import { LIVE_ACTIVITY_SUFFIX, PERSONAL_CHANNEL_SUFFIX } from './socketConstants.ts';

/** A board id, a board's live channel, a user's personal channel or a user id. */
export type SocketChannel = string;

export const getLiveActivityChannel = (boardId: string): SocketChannel => `${boardId}${LIVE_ACTIVITY_SUFFIX}`;

export const getPersonalUserChannel = (userId: string): SocketChannel => `${userId}${PERSONAL_CHANNEL_SUFFIX}`;
