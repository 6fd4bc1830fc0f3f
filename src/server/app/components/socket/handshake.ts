import type { Socket } from 'socket.io';
import type { Stores } from '../../serviceContext.ts';
import { trustLine } from './messageLimits.ts';

/** Lets a connection in only with a good token of the user that it names, and leaves the session in its `data`. */
export const requireSession =
  ({ sessions }: Stores) =>
  ({ handshake, data, conn }: Pick<Socket, 'handshake' | 'data' | 'conn'>, next: (error?: Error) => void) => {
    sessions.authenticate(handshake.auth.token).then((session) => {
      if (!session || session.userId !== handshake.query.userId) return next(new Error('credentials_required'));
      data.session = session;
      trustLine(conn, session.userId);
      next();
    }, next);
  };
