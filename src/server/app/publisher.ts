import type { Session } from './components/sessions/sessionStore.ts';
import type { Relay } from './components/socket/actionHandler.ts';

export type Presence = {
  isOnline: boolean;
  currentBoardId: string | null;
  timestamp?: number;
  /** Each selected element with its board. */
  selections: ReadonlyMap<string, string>;
};

/** What routes need of the main socket. */
export type Publisher = {
  /** Closes the sockets of a session that has ended. */
  closeSession(session: Session): void;
  /** Cuts the connections from addresses that are banned by now. */
  closeBanned(): void;
  getPresence(userId: string): Presence;
  /** The users who are online and have the board open. */
  getViewerIds(boardId: string): string[];
  /** `publish` for an action that differs from one receiver to the next. */
  announce(relay: Relay): void;
  /** Sends an action of the service's own, marked `remote`, once to each connection that may receive one of the channels. */
  publish(channels: readonly string[], action: { type: string } & Record<string, unknown>): void;
};

/** For work within a transaction: what it publishes is kept back until `release`. */
export function holdBack({ publish }: Publisher) {
  const held: Parameters<Publisher['publish']>[] = [];
  return {
    publish: (...announcement: Parameters<Publisher['publish']>) => void held.push(announcement),
    release() {
      for (const announcement of held) publish(...announcement);
    },
  };
}
