import { COMMENTS_TYPING_STOP } from '#common/comments/commentConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { ELEMENTS_DESELECTED } from '#common/elements/selectionConstants.ts';
import { userConnect, userDisconnect } from '#common/users/userActions.ts';
import { USER_IDLE_TIME } from '#common/users/userConstants.ts';
import { getLiveActivityChannel } from '#common/utils/socket/socketChannels.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { attempt } from '../../backgroundWork.ts';
import type { Presence, Publisher } from '../../publisher.ts';
import type { Session } from '../sessions/sessionStore.ts';

/** A reload or a short loss of the network is no departure. */
const DISCONNECT_DELAY = 5 * SECOND;

type WindowState = {
  boardId: ElementId | null;
  /** Each selected element with its board. */
  selections: Map<ElementId, ElementId>;
  /** When somebody was last active in it. */
  timestamp: number;
  /** Set once its line is gone. */
  departure?: NodeJS.Timeout;
};

/** Others are told of one board for each person: the one that was opened last, in whatever window. */
type UserState = Omit<Presence, 'selections'> & {
  /** By the record that each connection has of its session. */
  windows: Map<Session, WindowState>;
  /** The comment threads being typed in, each with its board. */
  typing: Map<ElementId, ElementId>;
};

const createWindow = (): WindowState => ({ boardId: null, selections: new Map(), timestamp: 0 });

/** Who is online, where, and with what selected in which window. Nothing of it outlives the process. */
export function createPresenceRegistry(publish: Publisher['publish'], isAnonymous: (userId: string) => boolean) {
  const users = new Map<string, UserState>();
  let isClosed = false;

  function getState(userId: string) {
    const state: UserState = users.get(userId) ?? {
      isOnline: false,
      currentBoardId: null,
      windows: new Map(),
      typing: new Map(),
    };
    users.set(userId, state);
    return state;
  }

  /** A window whose line is gone for good holds nothing, whatever of it is still under way. */
  const getWindow = (session: Session) => getState(session.userId).windows.get(session) ?? createWindow();

  /**
   * Whether the session's user has the element selected in another window, and may be writing there. A lost line may have
   * been this window's own, and so it counts only for another one that is lost.
   */
  function isHeldElsewhere(session: Session, id: ElementId) {
    const isLost = !!getWindow(session).departure;
    return [...getState(session.userId).windows].some(
      ([other, { selections, departure }]) => other !== session && (isLost || !departure) && selections.has(id),
    );
  }

  const getHeldAlone = (session: Session) =>
    [...getWindow(session).selections].filter(([id]) => !isHeldElsewhere(session, id));

  /** Those who view the same board need not be contacts. */
  function getChannels(userId: string) {
    const { currentBoardId } = getState(userId);
    return currentBoardId && !isAnonymous(userId) ? [userId, getLiveActivityChannel(currentBoardId)] : [userId];
  }

  function depart(session: Session) {
    const { userId } = session;
    const state = getState(userId);
    const released = getHeldAlone(session);
    state.windows.delete(session);
    if (state.windows.size > 0) {
      for (const [boardId, held] of Map.groupBy(released, ([, heldOn]) => heldOn)) {
        const ids = held.map(([id]) => id);
        publish([getLiveActivityChannel(boardId)], { type: ELEMENTS_DESELECTED, ids, user: { _id: userId } });
      }
      return;
    }
    state.isOnline = false;
    publish(getChannels(userId), userDisconnect(userId));
  }

  function endTyping(userId: string) {
    const { typing } = getState(userId);
    for (const [threadId, boardId] of typing) {
      publish([getLiveActivityChannel(boardId)], { type: COMMENTS_TYPING_STOP, threadId, user: { _id: userId } });
    }
    typing.clear();
  }

  function touch(session: Session) {
    const timestamp = Date.now();
    getState(session.userId).timestamp = timestamp;
    getWindow(session).timestamp = timestamp;
  }

  return {
    get(userId: string): Presence {
      const { windows, ...state } = getState(userId);
      return { ...state, selections: new Map([...windows.values()].flatMap(({ selections }) => [...selections])) };
    },
    getViewerIds: (boardId: ElementId) =>
      [...users].flatMap(([id, { windows }]) =>
        [...windows.values()].some((window) => window.boardId === boardId) ? id : [],
      ),
    /** The board that is open in the session's window, and what is selected there. */
    getWindow: (session: Session): Readonly<Pick<WindowState, 'boardId' | 'selections'>> => getWindow(session),
    isHeldElsewhere,
    getHeldAlone,
    touch,

    connect(session: Session) {
      const { userId } = session;
      const state = getState(userId);
      // It may be that of a window whose former line is gone, and which then says anew what is selected in it.
      state.windows.set(session, createWindow());
      touch(session);
      if (state.isOnline) return;

      state.isOnline = true;
      publish(getChannels(userId), userConnect(userId));
    },

    disconnect(session: Session) {
      // The typing may go on in another window, whose next ping then says so.
      endTyping(session.userId);
      if (isClosed) return;
      getWindow(session).departure = setTimeout(
        () => attempt('A departure could not be told', () => depart(session)),
        DISCONNECT_DELAY,
      );
    },

    navigate(session: Session, boardId: ElementId | null) {
      getState(session.userId).currentBoardId = boardId;
      const window = getWindow(session);
      window.boardId = boardId;
      window.selections.clear();
    },

    select(session: Session, boardIdsByElement: ReadonlyMap<ElementId, ElementId>) {
      for (const [id, boardId] of boardIdsByElement) getWindow(session).selections.set(id, boardId);
    },

    /** What somebody may be writing in: an element is selected by itself for that. */
    listInHand() {
      const threshold = Date.now() - USER_IDLE_TIME;
      return [...users].flatMap(([userId, { windows }]) =>
        [...windows.values()].flatMap(({ timestamp, selections }) => {
          const [id, ...others] = selections.keys();
          return timestamp > threshold && id && others.length === 0 ? { id, userId } : [];
        }),
      );
    },

    /** Without ids, the window lets go of everything. */
    deselect(session: Session, ids?: Iterable<ElementId>) {
      const { selections } = getWindow(session);
      for (const id of ids ?? selections.keys()) selections.delete(id);
    },

    /** Takes the elements out of the user's hands, in whatever window. */
    release(userId: string, ids: readonly ElementId[]) {
      for (const { selections } of users.get(userId)?.windows.values() ?? [])
        for (const id of ids) selections.delete(id);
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
      for (const { windows } of users.values()) for (const { departure } of windows.values()) clearTimeout(departure);
    },
  };
}

export type PresenceRegistry = ReturnType<typeof createPresenceRegistry>;
