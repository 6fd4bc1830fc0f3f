import { memoize, once } from 'es-toolkit';
import { getPersonalUserChannel, type SocketChannel } from '#common/utils/socket/socketChannels.ts';
import { LIVE_ACTIVITY_SUFFIX } from '#common/utils/socket/socketConstants.ts';
import type { Stores } from '../../serviceContext.ts';
import { createReader } from '../permissions/rights.ts';
import type { Session } from '../sessions/sessionStore.ts';

/** A connection, with the channels that it has asked for, whether or not it may have them. */
type Listener = { session: Session; channels: ReadonlySet<SocketChannel> };

/** A connection with its rights as they are now. Good for one delivery only: rights change. */
export function createReceiver(stores: Stores, { session, channels }: Listener, isSender: boolean) {
  const { userId } = session;
  const getReader = once(() => createReader(stores.elements, stores.permissionTokens.getHolder(session)));
  const getContacts = once(() => stores.users.getShareCounts(userId));
  const canRead = (id: string) => getReader().canRead(id);

  function mayReceive(channel: SocketChannel) {
    if (channel === userId || channel === getPersonalUserChannel(userId)) return true;
    if (channel.endsWith(LIVE_ACTIVITY_SUFFIX)) return canRead(channel.slice(0, -LIVE_ACTIVITY_SUFFIX.length));
    return canRead(channel) || getContacts().has(channel);
  }

  return {
    isSender,
    getReader,
    canRead,
    hears: memoize((channel: SocketChannel) => channels.has(channel) && mayReceive(channel)),
  };
}

export type Receiver = ReturnType<typeof createReceiver>;
