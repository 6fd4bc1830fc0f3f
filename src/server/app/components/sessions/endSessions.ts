import { LOGOUT } from '#common/auth/authConstants.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import type { Origin, Session } from './sessionStore.ts';

/** Signs devices out: their tokens end, their windows are told, and their sockets close. */
export function endSessions({ sessions, publisher }: ServiceContext, ended: readonly Session[], origin: Origin) {
  for (const session of ended) {
    const { userId, deviceId } = session;
    sessions.end(session, origin);
    publisher.publish([getPersonalUserChannel(userId)], { type: LOGOUT, userId, deviceId });
    publisher.closeSession(session);
  }
}
