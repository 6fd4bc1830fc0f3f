import { COMMENTS_TYPING_STOP } from '#common/comments/commentConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { userConnect, userDisconnect } from '#common/users/userActions.ts';
import { USER_IDLE_TIME } from '#common/users/userConstants.ts';
import { getLiveActivityChannel } from '#common/utils/socket/socketChannels.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { attempt } from '../../backgroundWork.ts';
import type { Presence, Publisher } from '../../publisher.ts';

/** A reload or a short loss of the network is no departure. */
const DISCONNECT_DELAY = 5 * SECOND;

type UserState = Omit<Presence, 'selections'> & {
  selections: Map<ElementId, ElementId>;
  /** The comment threads being typed in, each with its board. */
  typing: Map<ElementId, ElementId>;
  connectionCount: number;
  departure?: NodeJS.Timeout;
};

/** Who is online, where, and with what selected. Nothing of it outlives the process. */
export function createPresenceRegistry(publish: Publisher['publish'], isAnonymous: (userId: string) => boolean) {
  const users = new Map<string, UserState>();
  let isClosed = false;

  function getState(userId: string) {
    const state: UserState = users.get(userId) ?? {
      isOnline: false,
      currentBoardId: null,
      selections: new Map(),
      typing: new Map(),
      connectionCount: 0,
    };
    users.set(userId, state);
    return state;
  }

  /** Those who view the same board need not be contacts. */
  function getChannels(userId: string) {
    const { currentBoardId } = getState(userId);
    return currentBoardId && !isAnonymous(userId) ? [userId, getLiveActivityChannel(currentBoardId)] : [userId];
  }

  function depart(userId: string) {
    const state = getState(userId);
    state.isOnline = false;
    state.selections.clear();
    publish(getChannels(userId), userDisconnect(userId));
  }

  function endTyping(userId: string) {
    const { typing } = getState(userId);
    for (const [threadId, boardId] of typing) {
      publish([getLiveActivityChannel(boardId)], { type: COMMENTS_TYPING_STOP, threadId, user: { _id: userId } });
    }
    typing.clear();
  }

  function touch(userId: string) {
    getState(userId).timestamp = Date.now();
  }

  return {
    get: (userId: string): Presence => getState(userId),
    getViewerIds: (boardId: ElementId) =>
      [...users].flatMap(([id, { isOnline, currentBoardId }]) => (isOnline && currentBoardId === boardId ? id : [])),
    touch,

    connect(userId: string) {
      const state = getState(userId);
      clearTimeout(state.departure);
      state.connectionCount += 1;
      touch(userId);
      if (state.isOnline) return;

      state.isOnline = true;
      publish(getChannels(userId), userConnect(userId));
    },

    disconnect(userId: string) {
      const state = getState(userId);
      state.connectionCount -= 1;
      // The typing may go on in another window, whose next ping then says so.
      endTyping(userId);
      if (state.connectionCount > 0 || isClosed) return;
      state.departure = setTimeout(
        () => attempt('A departure could not be told', () => depart(userId)),
        DISCONNECT_DELAY,
      );
    },

    navigate(userId: string, boardId: ElementId | null) {
      const state = getState(userId);
      state.currentBoardId = boardId;
      state.selections.clear();
    },

    select(userId: string, boardIdsByElement: ReadonlyMap<ElementId, ElementId>) {
      for (const [id, boardId] of boardIdsByElement) getState(userId).selections.set(id, boardId);
    },

    /** What somebody may be writing in: an element is selected by itself for that. */
    listInHand() {
      const threshold = Date.now() - USER_IDLE_TIME;
      return [...users].flatMap(([userId, { isOnline, timestamp = 0, selections }]) => {
        const [id, ...others] = selections.keys();
        return isOnline && timestamp > threshold && id && others.length === 0 ? { id, userId } : [];
      });
    },

    /** Without ids, the user lets go of everything. */
    deselect(userId: string, ids?: Iterable<ElementId>) {
      const selections = users.get(userId)?.selections;
      for (const id of ids ?? selections?.keys() ?? []) selections?.delete(id);
    },

    getTypingBoardId: (userId: string, threadId: ElementId) => getState(userId).typing.get(threadId),

    startTyping(userId: string, threadId: ElementId, boardId: ElementId) {
      getState(userId).typing.set(threadId, boardId);
    },

    stopTyping(userId: string, threadId: ElementId) {
      getState(userId).typing.delete(threadId);
    },

    close() {
      isClosed = true;
      for (const { departure } of users.values()) clearTimeout(departure);
    },
  };
}

export type PresenceRegistry = ReturnType<typeof createPresenceRegistry>;
