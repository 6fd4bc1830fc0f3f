import { memoize, once } from 'es-toolkit';
import { getPersonalUserChannel, type SocketChannel } from '#common/utils/socket/socketChannels.ts';
import { LIVE_ACTIVITY_SUFFIX } from '#common/utils/socket/socketConstants.ts';
import type { Stores } from '../../serviceContext.ts';
import { createReader } from '../permissions/rights.ts';
import type { Session } from '../sessions/sessionStore.ts';

/** A connection, with the channels that it has asked for, whether or not it may have them. */
type Listener = { session: Session; channels: ReadonlySet<SocketChannel> };

/** What the rights of all receivers are read from. Good for one delivery only: rights change. */
export const createRightsView = ({ elements, users, permissionTokens }: Stores) => ({
  permissionTokens,
  elements: {
    get: memoize(elements.get),
    getRow: memoize(elements.getRow),
    getNearestBoardId: memoize(elements.getNearestBoardId),
  },
  getContacts: memoize(users.getShareCounts),
});

export function createReceiver(view: ReturnType<typeof createRightsView>, { session, channels }: Listener) {
  const { userId } = session;
  const getReader = once(() => createReader(view.elements, view.permissionTokens.getHolder(session)));
  const canRead = (id: string) => getReader().canRead(id);

  function mayReceive(channel: SocketChannel) {
    if (channel === userId || channel === getPersonalUserChannel(userId)) return true;
    if (channel.endsWith(LIVE_ACTIVITY_SUFFIX)) return canRead(channel.slice(0, -LIVE_ACTIVITY_SUFFIX.length));
    return canRead(channel) || view.getContacts(channel).has(userId);
  }

  const hears: (channel: SocketChannel) => boolean = memoize((channel) => channels.has(channel) && mayReceive(channel));
  return { getReader, canRead, hears, /** Whether the action came from this connection. */ isSender: false };
}

export type Receiver = ReturnType<typeof createReceiver>;
