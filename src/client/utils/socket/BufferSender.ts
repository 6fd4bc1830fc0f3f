import { difference, omit } from 'es-toolkit';
import { type AppAction, MonitoringField } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { monitorLogAction } from '#common/actions/monitoringActions.ts';
import { getActionSize } from '#common/actions/splitAction.ts';
import { isAction } from '#common/actionUtils.ts';
import { isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import { withTextEdits } from '#common/documentEditor/merge/textEdits.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { getWritings } from '#common/elements/elementActionKinds.ts';
import type { ElementMoveMultiAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { isAnnotation, isCommentThread, isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { getWrittenTexts, type StoredText } from '#common/elements/writtenTexts.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { isEditorByName } from '#common/permissions/permissionResolver.ts';
import { isOwner } from '#common/permissions/permissionUtil.ts';
import { getCellNames } from '#common/table/tableExcerpt.ts';
import { delay } from '#common/utils/lib/delay.ts';
import {
  FOREIGN_ID,
  INSUFFICIENT_STORAGE,
  SOCKET_EVENT_NAMES,
  UNKNOWN_ELEMENT,
} from '#common/utils/socket/socketConstants.ts';
import type { LateAnswer, SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { DAY, getCurrentTime } from '#common/utils/timeUtil.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { mapElementUpdates } from '../../element/actions/mapElementUpdates.ts';
import { getStrokesActions } from '../../element/drawing/refusedStrokes.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { logger } from '../../logger/logger.ts';
import type { AppDispatch, AppThunk, RootState } from '../../store/storeTypes.ts';
import { replaceClientId } from '../../user/currentUserActions.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { nextTask } from '../nextTask.ts';
import { getElementPermissions } from '../permissions/permissionsSelector.ts';
import { UndoNotice } from '../undoRedo/undoRedoConstants.ts';
import { showUndoNotice } from '../undoRedo/undoRedoStackActions.ts';
import { getEditedElementIds } from './editedElementIds.ts';
import { LONGEST_MESSAGE, sendInPieces } from './sendInPieces.ts';
import { lostTextsChanged } from './socketActions.ts';
import type { SocketClient } from './socketClient.ts';
import { socketClientActionCounter } from './socketClientActionCounter.ts';
import {
  INSUFFICIENT_STORAGE_DELAY,
  MAX_SOCKET_EMIT_RETRIES,
  SOCKET_ACKNOWLEDGEMENT_TIMEOUT,
  SocketErrorNoticeId,
} from './socketConstants.ts';
import {
  getWholeEmission,
  handleSocketErrors,
  isRefusedDiff,
  noteClocks,
  noteStorage,
  openSocketErrorNotice,
} from './socketErrorActions.ts';
import type { Emission, SendBuffer } from './socketSendBuffer.ts';

type BufferSenderOptions = {
  client: SocketClient;
  buffer: SendBuffer;
  userId: string;
  /** Elements whose last edit was refused. The store still holds it, and later texts were made from it. */
  refusedIds: Set<string>;
  /** By place, texts that have been refused or buried with their element. The user is yet to be told. */
  lostTexts: Map<string, StoredText>;
  /** Why an entry was last refused. The user may only be told over the next connection. */
  lastRefusal: { isBoardFull: boolean };
  dispatch: AppDispatch;
  /** From now on an answer is awaited. */
  onAsked(): void;
  onAnswered(): void;
  /** All that had piled up before the connection was made is sent. */
  onFlushed(): void;
  /** Elements on screen have other ids by now. */
  onIdsRenewed(): void;
  /** Nothing is left to send. */
  onDrained(): void;
  /** Even the last retry went unanswered. The entry is still in the buffer. */
  onUnanswered(): void;
};

/** Writing out so many changes, or paragraphs, takes as long as drawing them. */
const BULKY_SIZE = 100;

const isBulky = (emission: Emission) =>
  getActionSize(emission) > BULKY_SIZE ||
  getWrittenTexts(emission).some(({ text }) => isTiptapContent(text) && text.content.length > BULKY_SIZE);

const listWords = (text: StoredText) => getEditorJsonText(text).split(/[\s\p{P}]+/u);

/** Whether words of the earlier text are missing. One that was saved half-written may have been finished since. */
function lacksWords(text: StoredText, earlier: StoredText) {
  const words = listWords(text);
  const missing = difference(listWords(earlier), words);
  return missing.some((start) => !words.some((word) => word.startsWith(start)));
}

/** Tables in which others had filled the cells before. An undo brings back no new words. */
function listLateTables(emission: Emission, leftOutIds: string[]) {
  if (leftOutIds.length === 0 || emission.isReplay) return [];
  const writings = flattenBatch(emission).flatMap(getWritings);
  return leftOutIds.filter((leftOutId) => writings.some(({ id, tableEdit }) => tableEdit && id === leftOutId));
}

/** The emission with none of its tables' cells but those that were left out. A repeated answer does not name them. */
const withLateCells = (emission: Emission, lateCells: Record<string, string[]>) =>
  mapElementUpdates(emission, (update) => {
    const { id, tableEdit } = update;
    if (!tableEdit || !lateCells[id]) return update;
    const names = getCellNames(tableEdit);
    const cells = tableEdit.cells.filter((_cell, index) => lateCells[id].includes(names[index]));
    return { ...update, tableEdit: { ...tableEdit, cells } };
  }) as Emission;

/**
 * Whoever edits a board by its link alone cannot take it to where others would be added as its editors. From somebody else's
 * place, nobody can take a board that they may not edit, nor what it lies in.
 */
function getKeptNotice(state: RootState, leftOutIds: string[], emission: Emission) {
  const elements = getElements(state);
  const isManagedAt = (id?: string) => isEditorByName((each) => elements.get(each), id, getCurrentUserId(state));
  const isOwnedAt = (id?: string) => isOwner(getElementPermissions(state, { elementId: id }));
  const kept = flattenBatch(emission)
    .flatMap((member) => (isAction<ElementMoveMultiAction>(member, ELEMENT_MOVE_MULTI) ? member.moves : []))
    .filter(({ id, location }) => leftOutIds.includes(id) && !isLocationInTrash(location))
    .filter(({ id, location, from }) => isContainerType(elements.get(id)) && location.parentId !== from?.parentId);
  if (kept.some(({ from }) => !isManagedAt(from?.parentId))) return UndoNotice.KEPT_HERE;
  return kept.some(({ from }) => !isOwnedAt(from?.parentId)) ? UndoNotice.SHARED : UndoNotice.OVERTAKEN;
}

/** Whoever may only comment cannot take away the comments and drawings in which others have a part. */
function getLeftOutNotice(state: RootState, ids: string[], emission: Emission) {
  const elements = getElements(state);
  if (emission.isReplay) return UndoNotice.OVERTAKEN;
  if (ids.some((id) => isCommentThread(elements.get(id)) || isAnnotation(elements.get(id)))) return UndoNotice.SHARED;
  return getKeptNotice(state, ids, emission);
}

const showLeftOut =
  (ids: string[], emission: Emission): AppThunk =>
  (dispatch, getState) =>
    void dispatch(showUndoNotice(getLeftOutNotice(getState(), ids, emission)));

const getClockGap = (time: number) => Math.abs(time - getCurrentTime());

/** What the service means by its answer to an emission, or by giving none. */
export function readAnswer(answer: SocketAcknowledgement, { hasWhole = false, mayRepeat = false }) {
  const { status, time, code } = answer;
  if (status === 200) return 'stored';
  if (hasWhole) return 'as a whole';
  if (isRefusedDiff(answer) && code) return 'newer there';
  if ((!status || status >= 500) && mayRepeat) return 'once more';
  if (!status) return 'unanswered';
  if (time !== undefined && getClockGap(time) < DAY) return 'clocks agree again';
  if (status !== INSUFFICIENT_STORAGE) return 'refused';
  return time === undefined ? 'disk full' : 'clocks apart';
}

const RESEND_MARKS = ['replay', 'attempt', 'bufferFlush', 'monitoring'] as const;

const withResendMarks = (emission: Emission, requestMode: string, marks: Partial<Emission>): Emission => ({
  ...emission,
  ...marks,
  replay: true,
  monitoring: { ...emission.monitoring, [MonitoringField.REQUEST_MODE]: requestMode },
});

/**
 * Sends one user's entries over one connection: oldest first, and the next only when the one before is settled.
 * It ends with its connection, so that nothing of it can run beside the sender of the next one.
 */
export class BufferSender {
  /** What has been sent in one go, and whose answer is still to come. */
  inFlight: Emission | undefined;
  /**
   * The last emission that was stored. It may still be in the buffer: without a web socket, one message brings the answer
   * and what others have done after it.
   */
  storedId: string | undefined;

  readonly #options: BufferSenderOptions;
  readonly #counter = socketClientActionCounter();
  /** The entries that had piled up before the connection was made. */
  readonly #piledUpIds: ReadonlySet<string>;
  /** Whether the piled-up entries are still being sent. */
  #isFlushing = true;
  #isBusy = false;
  #isStopped = false;
  #answerTimer: ReturnType<typeof setTimeout> | undefined;
  #lateAnswer: LateAnswer | undefined;
  #endWaiting: ((answer?: SocketAcknowledgement) => void) | undefined;

  constructor(options: BufferSenderOptions) {
    this.#options = options;
    this.#piledUpIds = new Set([...options.buffer.getWaiting(options.userId)].map(({ emissionId }) => emissionId));
  }

  stop() {
    this.#isStopped = true;
    clearTimeout(this.#answerTimer);
  }

  /** The entry was sent over the last connection too, and the service has answered that. */
  takeLateAnswer(late: LateAnswer) {
    if (this.inFlight?.emissionId === late.emissionId) this.#endWaiting?.(late.answer);
    else this.#lateAnswer = late;
  }

  async sendWaiting() {
    const { buffer, userId, onDrained } = this.#options;
    if (this.#isBusy) return;

    this.#isBusy = true;
    try {
      const first = buffer.getNextAction(userId);
      if (first && isBulky(first)) await nextTask();
      for (let next = buffer.getNextAction(userId); next && !this.#isStopped; next = buffer.getNextAction(userId)) {
        // The flush ends with the piled-up entries: the buffer of somebody who goes on writing may never be empty.
        if (!this.#piledUpIds.has(next.emissionId)) this.#endFlush();
        await this.#deliver(this.#isFlushing ? withResendMarks(next, 'bufferFlush', { bufferFlush: true }) : next);
      }
    } finally {
      this.#isBusy = false;
    }
    if (this.#isStopped) return;
    this.#endFlush();
    this.#options.dispatch(noteStorage(false));
    this.#options.dispatch(noteClocks());
    this.#tellOfLostTexts();
    onDrained();
  }

  #endFlush() {
    if (!this.#isFlushing) return;
    this.#isFlushing = false;
    this.#options.onFlushed();
  }

  async #deliver(emission: Emission, attempt = 0): Promise<void> {
    if (attempt > 0 || !this.#isFlushing) this.#watchForFlood(emission);
    const answer = await this.#emit(emission);
    const whole = getWholeEmission(answer, emission);
    const mayRepeat = attempt < MAX_SOCKET_EMIT_RETRIES && !this.#isHopeless(answer, emission);
    const meaning = readAnswer(answer, { hasWhole: !!whole, mayRepeat });

    if (meaning === 'stored') return this.#noteStored(answer, emission);
    if (this.#isStopped) return;
    if (whole) return this.#deliver(whole);
    if (meaning === 'once more') return this.#repeat(emission, attempt + 1);
    if (meaning === 'unanswered') return this.#options.onUnanswered();
    if (meaning === 'disk full' || meaning === 'clocks apart') return this.#waitForService(answer, emission);
    if (meaning === 'clocks agree again' && this.#renewFutureIds()) return;
    if (answer.code === FOREIGN_ID && this.#renewForeignIds(emission)) return;
    return this.#refuse(answer, emission);
  }

  async #noteStored(answer: SocketAcknowledgement, emission: Emission) {
    const { buriedIds = [], leftOutIds = [], lateCells = {}, inUseIds } = answer;
    const { dispatch, refusedIds, buffer } = this.#options;
    for (const id of getEditedElementIds(emission)) refusedIds.delete(id);
    const lateIds = listLateTables(emission, leftOutIds);
    const lostIds = [...buriedIds, ...lateIds];
    const isTold = lostIds.length > 0 && !(await buffer.takeRefused(emission));
    this.#noteLostTexts(withLateCells(emission, omit(lateCells, buriedIds)), isTold ? [] : lostIds);
    if (leftOutIds.length > lateIds.length)
      dispatch(inUseIds ? showUndoNotice(UndoNotice.IN_USE) : showLeftOut(leftOutIds, emission));
    buffer.removeActionFromBuffer(emission);
  }

  async #repeat(emission: Emission, attempt: number, pause = 100 * attempt ** 2) {
    await delay(pause);
    if (!this.#isStopped) await this.#deliver(withResendMarks(emission, 'retry', { attempt }), attempt);
  }

  /**
   * All entries wait until the service can take one: the next would fare no better. A later failure has its own retries.
   * The line stands meanwhile, and brings what others do.
   */
  #waitForService({ time }: SocketAcknowledgement, emission: Emission) {
    this.#endFlush();
    this.#options.dispatch(time === undefined ? noteStorage(true) : noteClocks(getClockGap(time)));
    return this.#repeat(emission, 1, INSUFFICIENT_STORAGE_DELAY);
  }

  async #refuse(answer: SocketAcknowledgement, emission: Emission) {
    const { dispatch, refusedIds, lastRefusal, buffer } = this.#options;
    if (await dispatch(handleSocketErrors(answer, emission))) return buffer.removeActionFromBuffer(emission);
    if (this.#isStopped) return;

    const isFirst = await buffer.takeRefused(emission);
    buffer.removeActionFromBuffer(emission);
    for (const id of getEditedElementIds(emission)) refusedIds.add(id);
    // What hangs on a refused creation was refused for the same reason.
    if (answer.status !== UNKNOWN_ELEMENT) lastRefusal.isBoardFull = answer.code === BOARD_ERROR.FULL;
    if (!isFirst || this.#noteLostTexts(emission)) return;
    if (lastRefusal.isBoardFull && getStrokesActions(emission).length === 0)
      return void dispatch(openErrorNotice({ errorNoticeId: BOARD_ERROR.FULL }));
    const message = `${answer.status}: Client socket action error (${emission.type})`;
    dispatch(openSocketErrorNotice(SocketErrorNoticeId.ACTION_FAILURE, message, emission));
  }

  /** Whether it is about something that was refused, or has its place in it. What was never made will not be known later. */
  #isHopeless({ status }: SocketAcknowledgement, emission: Emission) {
    const ids = status === UNKNOWN_ELEMENT ? [...this.#options.refusedIds] : [];
    const text = ids.length > 0 ? JSON.stringify(emission) : '';
    return ids.some((id) => text.includes(id));
  }

  /** The clock of this device was ahead, and has been set right since. */
  #renewFutureIds() {
    return this.#noteRenewed(this.#options.buffer.renewFutureIds(this.#options.userId));
  }

  #renewForeignIds(emission: Emission) {
    const { buffer, dispatch } = this.#options;
    const { ids, foreignIds, clientId } = buffer.renewForeignIds(emission);
    if (ids.length > 0) dispatch(replaceClientId(foreignIds, clientId));
    return this.#noteRenewed(ids);
  }

  /** The store is to learn the new ids too. Answers whether there are any. */
  #noteRenewed(ids: string[]) {
    const { refusedIds, onIdsRenewed } = this.#options;
    for (const id of ids) refusedIds.add(id);
    if (ids.length > 0) onIdsRenewed();
    return ids.length > 0;
  }

  /**
   * Notes the emission's texts as lost, or only those in `lostIds`. Answers whether it has any. A later text stands for the
   * earlier ones of its place, but not for one of which it lacks words: somebody else's text had come in between.
   */
  #noteLostTexts(emission: Emission, lostIds?: string[]) {
    const { dispatch, lostTexts } = this.#options;
    const written = getWrittenTexts(emission);
    const countBefore = lostTexts.size;
    for (const { id, place, text } of written) {
      const earlier = lostTexts.get(`${id} ${place}`);
      if (earlier && lacksWords(text, earlier)) lostTexts.set(`${id} ${place} ${lostTexts.size}`, earlier);
      if (!lostIds || lostIds.includes(id)) lostTexts.set(`${id} ${place}`, text);
      else lostTexts.delete(`${id} ${place}`);
    }
    if (countBefore + lostTexts.size > 0) dispatch(lostTextsChanged([...lostTexts.values()]));
    return written.length > 0;
  }

  /** The user is told once all is sent: a note that was written offline comes in several versions. */
  #tellOfLostTexts() {
    const { dispatch, lostTexts, lastRefusal } = this.#options;
    if (lostTexts.size === 0) return;
    const data = { lostTexts: [...lostTexts.values()], ...(lastRefusal.isBoardFull && { isBoardFull: true }) };
    dispatch(openErrorNotice({ errorNoticeId: SocketErrorNoticeId.LOST_TEXT, data }));
    lostTexts.clear();
    dispatch(lostTextsChanged([]));
  }

  /** An answer that does not come in time counts as one without a status. */
  async #emit(emission: Emission) {
    const late = this.#lateAnswer;
    this.#lateAnswer = undefined;
    if (late?.emissionId === emission.emissionId) return late.answer;

    const known = this.#withKnownBases(omit(emission, ['wholeText', 'wholeTextBases', 'isWhole']));
    const sent = (emission.isWhole ? known : mapElementUpdates(known, withTextEdits)) as Emission;
    // The marks of a resend would make another message of it, and the service have none of its pieces.
    const text = JSON.stringify({ ...omit(sent, RESEND_MARKS), replay: true });
    if (text.length > LONGEST_MESSAGE)
      return (await sendInPieces(text, { ask: this.#ask, isRepeat: !!emission.replay })) ?? {};

    this.inFlight = sent;
    const answer = await this.#ask(SOCKET_EVENT_NAMES.ACTION, sent);
    this.inFlight = undefined;
    return answer ?? {};
  }

  readonly #ask = async (eventName: string, payload: object) => {
    const answer = await new Promise<SocketAcknowledgement | undefined>((resolve) => {
      this.#endWaiting = resolve;
      this.#answerTimer = setTimeout(() => resolve(undefined), SOCKET_ACKNOWLEDGEMENT_TIMEOUT);
      if (this.#isStopped) return;
      this.#options.client.emit(eventName, payload, (given) => {
        if (given?.status === 200) this.storedId = (payload as Partial<Emission>).emissionId;
        resolve(given);
      });
      this.#options.onAsked();
    });
    clearTimeout(this.#answerTimer);
    if (answer) this.#options.onAnswered();
    return answer;
  };

  /** A text that was made from a refused one goes as a whole. Merged, it would lose the refused words for good. */
  #withKnownBases(emission: AppAction) {
    const { refusedIds } = this.#options;
    if (refusedIds.size === 0) return emission;
    return mapElementUpdates(emission, (update) => (refusedIds.has(update.id) ? omit(update, ['textBases']) : update));
  }

  #watchForFlood(emission: Emission) {
    this.#counter.incrementSentActionCount(emission);
    if (this.#counter.isWithinCountLimits(emission)) return;

    logger.error('Action count limit exceeded', emission.type);
    const data = { [MonitoringField.ACTION_TYPE]: emission.type };
    const report = monitorLogAction({ user: emission.user, operation: 'SOCKET_THROTTLE', data });
    this.#options.client.emit(SOCKET_EVENT_NAMES.ACTION, report);
  }
}
