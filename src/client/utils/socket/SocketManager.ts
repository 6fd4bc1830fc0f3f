import { noop } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { COMMENTS_TYPING_PING, COMMENTS_TYPING_STOP } from '#common/comments/commentConstants.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import {
  ELEMENTS_DESELECT_ALL,
  ELEMENTS_DESELECTED,
  ELEMENTS_FORCE_REMOTE_DESELECT,
  ELEMENTS_SELECTED,
} from '#common/elements/selectionConstants.ts';
import { getWrittenTexts, type StoredText } from '#common/elements/writtenTexts.ts';
import {
  DEFAULT_SOCKET_INTERVAL,
  DEFAULT_SOCKET_TIMEOUT,
  SOCKET_EVENT_NAMES,
} from '#common/utils/socket/socketConstants.ts';
import type { ChannelsUpdate, LateAnswer, PreparedServerAction } from '#common/utils/socket/socketTypes.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { SESSION_REFUSED } from '../../auth/authConstants.ts';
import { getCurrentUserToken } from '../../auth/authService.ts';
import { getStrokesActions } from '../../element/drawing/refusedStrokes.ts';
import { logger } from '../../logger/logger.ts';
import { selectNativeAppLifecycleStatus } from '../../nativeBridges/nativeAppLifecycle.ts';
import { askForLastingStorage } from '../../offline/unsaved/lastingStorage.ts';
import type { AppMiddlewareApi } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getActionChannels } from './actionChannels.ts';
import { BufferSender } from './BufferSender.ts';
import { createBoardCatchUp, refetchCurrentBoard } from './boardCatchUp.ts';
import { isElementEdit } from './editedElementIds.ts';
import { takeBackRefusedEdits } from './refusedEdits.ts';
import {
  type SaveCheckQuestion,
  saveCheckPassed,
  socketConnect,
  socketDisconnect,
  socketInterruption,
  socketSilenceChanged,
} from './socketActions.ts';
import { createSocketClient, type SocketClient, type SocketClientOptions } from './socketClient.ts';
import {
  selectIsVisiblyDisconnected,
  selectSocketChannels,
  selectSocketConnection,
} from './socketConnectionSelector.ts';
import { SOCKET_DISCONNECT_TIMEOUT, SOCKET_SILENCE_TIMEOUT } from './socketConstants.ts';
import { isTryingOut, reportMissingChannels } from './socketErrorActions.ts';
import type { SendBuffer } from './socketSendBuffer.ts';
import { withUnansweredMoves } from './withUnansweredMoves.ts';
import { withUnansweredSelections } from './withUnansweredSelections.ts';
import { withUnansweredTexts } from './withUnansweredTexts.ts';

/** idle → connecting ⇄ online. Any of them goes back to idle by a destroy. */
type Link =
  | { phase: 'idle'; client?: undefined }
  | { phase: 'connecting'; client: SocketClient }
  | { phase: 'online'; client: SocketClient; sender: BufferSender };

type SocketManagerOptions = {
  getToken?: SocketClientOptions['getToken'];
  createClient?: typeof createSocketClient;
};

const SILENCE_LIMIT = DEFAULT_SOCKET_INTERVAL + DEFAULT_SOCKET_TIMEOUT;

/** What somebody has in hand at this moment. Told after an outage, it would close the editors of others. */
const MOMENTARY_TYPES: string[] = [
  ELEMENTS_SELECTED,
  ELEMENTS_DESELECTED,
  ELEMENTS_DESELECT_ALL,
  ELEMENTS_FORCE_REMOTE_DESELECT,
  COMMENTS_TYPING_PING,
  COMMENTS_TYPING_STOP,
];
const isMomentary = ({ type }: AppAction) => MOMENTARY_TYPES.includes(type);

const reportWarning = (message: string, custom?: Record<string, unknown>) =>
  manuallyReportError({ errorMessage: `Socket client: ${message}`, level: ROLLBAR_LEVELS.WARNING, custom });

/** The undo steps to which an emission belongs. */
const getSteps = ({ step, payload = [] }: PreparedServerAction): number[] => [
  ...(step ? [step] : []),
  ...payload.flatMap(getSteps),
];

/** Whether somebody has written, drawn or made something. What is put into a new element hangs on that one. */
const holdsNewWork = (action: AppAction) =>
  flattenBatch(action).some(({ type }) => type === ELEMENT_CREATE) ||
  getStrokesActions(action).length > 0 ||
  getWrittenTexts(action).length > 0;

/** Owns the socket of a process. Whatever happens to the line, only an answer takes an entry out of the buffer. */
export class SocketManager {
  readonly sendBuffer: SendBuffer;

  readonly #options: Required<SocketManagerOptions>;
  readonly #catchUp = createBoardCatchUp({
    refetch: () => {
      // The checks pass first: otherwise the answer counts as older than the last edits, and they are laid over it.
      this.#passSaveChecks();
      return this.#store.dispatch(refetchCurrentBoard());
    },
    isInStep: () => this.#link.phase === 'online' && !this.#hasUnansweredEdits(),
  });
  #subscribedStore: AppMiddlewareApi | undefined;
  #link: Link = { phase: 'idle' };
  /** Outlasts a destroy, so that a wake-up connects the same user again. */
  #userId: string | undefined;
  /** On a line that breaks as soon as it stands, no answer would ever arrive if it had to be asked for anew. */
  #unanswered: AppAction | undefined;
  #lateAnswer: LateAnswer | undefined;
  #refusedIds = new Set<string>();
  readonly #lostTexts = new Map<string, StoredText>();
  readonly #lastRefusal = { isBoardFull: false };
  #saveCheckIds: string[] = [];
  #hasEditedSinceFetch = false;
  #lastKnownConnectionTime = 0;
  #disconnectionTimer: ReturnType<typeof setTimeout> | undefined;
  #silenceTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    createSendBuffer: () => SendBuffer,
    { getToken = getCurrentUserToken, createClient = createSocketClient }: SocketManagerOptions = {},
  ) {
    this.sendBuffer = createSendBuffer();
    this.#options = { getToken, createClient };
  }

  subscribeToStore(store: AppMiddlewareApi) {
    this.#subscribedStore = store;
  }

  connectSocket(userId = this.#userId) {
    logger.info('connectSocket', { userId });
    const link = this.#link;

    if (!userId) return reportWarning('Attempting to connect a socket without a userId');
    if (!link.client || userId !== this.#userId) return this.#openClient(userId);
    if (link.phase === 'online') return reportWarning('Attempting to connect a socket while already connected');
    logger.info('reconnectSocket');
    link.client.connect();
  }

  disconnectAndDestroySocket() {
    logger.info('disconnectAndDestroySocket');
    this.#cancelDisconnectionTimer();
    this.#closeClient();
    this.sendBuffer.save();
  }

  /** For a sign-out. What the former user is yet to be told lies on the device until they are back. */
  forgetUser() {
    this.disconnectAndDestroySocket();
    this.#userId = undefined;
  }

  /** For a start that knows its user, but could not reach the service: the socket keeps trying by itself. */
  waitForService(userId: string) {
    if (this.#link.phase !== 'idle') return;
    this.#openClient(userId);
    this.#store.dispatch(socketInterruption());
  }

  /** Closes the line until `connectSocket` is called, and tells the store, which would otherwise still rely on it. */
  suspend() {
    if (!this.#link.client) return;
    this.disconnectAndDestroySocket();
    this.#store.dispatch(socketInterruption());
    this.#store.dispatch(socketDisconnect());
  }

  /** Changes of the channels need no buffer: every new connection is told the whole list. */
  updateChannels({ joined, left }: ChannelsUpdate) {
    if (joined.length > 0 || left.length > 0) this.#emitIfOnline(SOCKET_EVENT_NAMES.UPDATE_CHANNELS, { joined, left });
  }

  emitAction(prepared: PreparedServerAction) {
    const state = this.#store.getState();
    const channels = getActionChannels(state, prepared);
    // Work goes out without a channel too. The right to it may have ended meanwhile: the service then refuses it, and whoever
    // has made it can keep it. It may also be back by now.
    if (channels.length === 0 && (isTryingOut(state) || !holdsNewWork(prepared)))
      return this.#store.dispatch(reportMissingChannels(prepared));

    const action = { ...prepared, channels };
    // Kept in the buffer, a sign-out would be replayed at the next sign-in.
    if (action.type === LOGOUT) return this.#emitIfOnline(SOCKET_EVENT_NAMES.ACTION, action);
    if (isMomentary(action) && this.#link.phase !== 'online') return;

    const isEdit = isElementEdit(action);
    this.#hasEditedSinceFetch ||= isEdit;
    this.sendBuffer.addActionToBuffer(action);
    if (isEdit && selectIsVisiblyDisconnected(state)) askForLastingStorage();
    if (this.#link.phase === 'online') void this.#link.sender.sendWaiting();
  }

  /** A board that is read while edits are on their way may come back without them, and nobody is sent their own. */
  noteBoardFetch() {
    this.#hasEditedSinceFetch = false;
    if (this.#hasUnansweredEdits()) this.#catchUp.markDue();
  }

  /** An edit made meanwhile was laid over the answer, which may hold other people's words for the same text. */
  noteBoardAnswer() {
    if (!this.#hasEditedSinceFetch) return;
    this.#catchUp.markDue();
    void this.#catchUp.runIfDue();
  }

  /** The check passes as soon as no edit is unanswered, be it from this tab or from another one of the same user. */
  async checkSaved({ checkId, isThisTabOnly }: SaveCheckQuestion) {
    const userId = this.#getOwnerId();
    if (!isThisTabOnly && userId && (await this.sendBuffer.restore(userId))) {
      // Another tab's edits that go out by this line are not relayed to it.
      this.#catchUp.markDue();
      if (this.#link.phase === 'online') void this.#link.sender.sendWaiting();
    }
    this.#saveCheckIds.push(checkId);
    this.#passSaveChecks();
  }

  #passSaveChecks() {
    if (this.#saveCheckIds.length === 0 || this.#hasUnansweredEdits()) return;
    for (const checkId of this.#saveCheckIds.splice(0)) this.#store.dispatch(saveCheckPassed(checkId));
  }

  get #store() {
    if (!this.#subscribedStore) throw new Error('The socket manager is used before subscribeToStore');
    return this.#subscribedStore;
  }

  /** A start from this device's copy knows its user before it has reached the service. */
  #getOwnerId() {
    return this.#userId ?? getCurrentUserId(this.#store.getState());
  }

  #getWaiting() {
    return [...this.sendBuffer.getWaiting(this.#getOwnerId())];
  }

  #hasUnansweredEdits() {
    return this.#getWaiting().some(isElementEdit);
  }

  #emitIfOnline(eventName: string, payload: object) {
    if (this.#link.phase === 'online') this.#link.client.emit(eventName, payload, noop);
  }

  #openClient(userId: string) {
    this.#closeClient();
    if (userId !== this.#userId) {
      this.#unanswered = undefined;
      this.#refusedIds = new Set();
      this.#lostTexts.clear();
    }
    this.#userId = userId;
    // The place of a new edit is behind those of earlier runs, even when the clock has been set back since.
    void this.sendBuffer.restore(userId);
    logger.info('createSocketClient', { userId });
    const client = this.#options.createClient({
      userId,
      getToken: this.#options.getToken,
      onConnect: () => this.#handleConnection(client, userId),
      onDisconnect: (reason) => this.#handleDisconnection(reason),
      onAction: (action) => this.#handleAction(action),
      getUnanswered: () => this.#unanswered,
      onLateAnswer: (answer) => {
        if (this.#link.phase === 'online') this.#link.sender.takeLateAnswer(answer);
        else this.#lateAnswer = answer;
      },
      onPing: () => this.#noteSignOfLife(),
      onRefused: () => this.#store.dispatch({ type: SESSION_REFUSED }),
    });
    this.#link = { phase: 'connecting', client };
  }

  #closeClient() {
    const { client } = this.#link;
    if (!client) return;
    this.#goOffline();
    client.close();
    this.#link = { phase: 'idle' };
  }

  #goOffline() {
    const link = this.#link;
    if (!link.client) return;
    this.#link = { phase: 'connecting', client: link.client };
    if (link.phase !== 'online') return;
    link.sender.stop();
    this.#stopAwaiting();
    this.#unanswered = link.sender.inFlight;
    // The service does not repeat what it relays while the line is down.
    this.#catchUp.markDue();
  }

  #noteSignOfLife() {
    this.#lastKnownConnectionTime = getCurrentTime();
    if (selectSocketConnection(this.#store.getState()).get('isSilent'))
      this.#store.dispatch(socketSilenceChanged(false));
    if (this.#silenceTimer) this.#awaitSignOfLife();
  }

  /** While the answer to an edit is awaited, anything else that comes shows that the line is not dead. */
  #awaitSignOfLife() {
    this.#stopAwaiting();
    this.#silenceTimer = setTimeout(() => this.#store.dispatch(socketSilenceChanged(true)), SOCKET_SILENCE_TIMEOUT);
  }

  #stopAwaiting() {
    clearTimeout(this.#silenceTimer);
    this.#silenceTimer = undefined;
  }

  async #handleConnection(client: SocketClient, userId: string) {
    logger.info('onSocketConnectionHandler');
    this.#noteSignOfLife();
    this.#cancelDisconnectionTimer();

    const link = this.#link;
    await this.sendBuffer.restore(userId);
    // The line may have gone meanwhile, and even be another one by now.
    if (this.#link !== link) return;
    // They were on their way when the line broke. The page tells anew of what is in hand now.
    this.#getWaiting().filter(isMomentary).forEach(this.sendBuffer.removeActionFromBuffer);
    // The board on screen was read without the edits of an earlier run.
    if (this.#hasUnansweredEdits()) this.#catchUp.markDue();

    const sender = new BufferSender({
      client,
      userId,
      buffer: this.sendBuffer,
      refusedIds: this.#refusedIds,
      lostTexts: this.#lostTexts,
      lastRefusal: this.#lastRefusal,
      dispatch: this.#store.dispatch,
      onAsked: () => this.#awaitSignOfLife(),
      onAnswered: () => {
        this.#stopAwaiting();
        this.#noteSignOfLife();
      },
      onFlushed: () => this.#store.dispatch(socketConnect()),
      onIdsRenewed: () => this.#catchUp.markDue(),
      onDrained: () => this.#handleDrained(),
      onUnanswered: () => {
        this.#openClient(userId);
        this.#announceLoss();
      },
    });
    this.#link = { phase: 'online', client, sender };
    if (this.#lateAnswer) sender.takeLateAnswer(this.#lateAnswer);
    this.#lateAnswer = undefined;
    this.updateChannels({ joined: selectSocketChannels(this.#store.getState()).toArray(), left: [] });
    void sender.sendWaiting();
  }

  #handleDrained() {
    this.#passSaveChecks();
    void this.#takeBackRefused();
    void this.#catchUp.runIfDue();
  }

  async #takeBackRefused() {
    const ids = [...this.#refusedIds];
    if (ids.length === 0) return;
    try {
      await this.#store.dispatch(takeBackRefusedEdits(ids));
      for (const id of ids) this.#refusedIds.delete(id);
    } catch (error) {
      // The next edit that is answered brings the next try.
      reportWarning('Unable to take back refused edits', { error: String(error) });
    }
  }

  #handleAction(action: AppAction) {
    this.#noteSignOfLife();
    const storedId = this.#link.phase === 'online' ? this.#link.sender.storedId : undefined;
    const waiting = this.#getWaiting().filter(({ emissionId }) => emissionId !== storedId);
    this.#catchUp.noteRemoteEdit(action, waiting);
    const crossedSteps = waiting.flatMap(getSteps);
    const merged = [withUnansweredTexts, withUnansweredMoves, withUnansweredSelections].reduce<AppAction>(
      (known, addOwn) => addOwn(known, waiting),
      action,
    );
    this.#store.dispatch(crossedSteps.length > 0 ? { ...merged, crossedSteps } : merged);
  }

  #handleDisconnection(reason: string) {
    logger.info('onSocketDisconnectionHandler', { errorMessage: reason });
    this.#goOffline();
    this.#announceLoss();
  }

  #announceLoss() {
    const { dispatch } = this.#store;
    const lastHeard = this.#lastKnownConnectionTime;
    const isAppAway = (selectNativeAppLifecycleStatus(this.#store.getState()) ?? 'active') !== 'active';

    if (isAppAway || getCurrentTime() - lastHeard > SILENCE_LIMIT) {
      logger.info('onSocketDisconnectionHandler - manually forcing socket disconnect');
      this.#cancelDisconnectionTimer();
      dispatch(socketInterruption(lastHeard));
      dispatch(socketDisconnect(lastHeard));
    } else {
      this.#disconnectionTimer ??= setTimeout(() => {
        logger.info('onSocketDisconnectionHandler - socket disconnect');
        dispatch(socketDisconnect());
      }, SOCKET_DISCONNECT_TIMEOUT);
      dispatch(socketInterruption());
    }
  }

  #cancelDisconnectionTimer() {
    clearTimeout(this.#disconnectionTimer);
    this.#disconnectionTimer = undefined;
  }
}
