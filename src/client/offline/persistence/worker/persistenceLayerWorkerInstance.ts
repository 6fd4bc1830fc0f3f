import { manuallyReportError, ROLLBAR_LEVELS } from '#client/analytics/errorReporting.ts';
import { buildClearElementsCacheOperation } from '#client/cache/utils/cacheOperationDataBuilder.ts';
import { rIC } from '#client/utils/rIC.ts';
import { randomString } from '#common/uid/randomString.ts';
import { clearStoredElements } from '../clearStoredElements.ts';
import {
  type MessageToWindow,
  type MessageToWorker,
  PersistenceLayerMessageType,
  type WorkerAnswer,
} from '../utils/persistenceLayerCommunicationTypes.ts';
import { buildPersistenceLayerActionMessage } from '../utils/persistenceLayerMessageBuilders.ts';
import { createRecordShortener } from '../utils/recordDelta.ts';

type MessageListener = (message: MessageToWindow) => void;

/** In milliseconds. An idle period may be far longer, but a key that is pressed meanwhile would have to wait. */
const POSTING_BUDGET = 3;
/** A page that is never idle, or is hidden, still gets its changes stored. */
const IDLE_TIMEOUT = 200;

/** The window's end of the worker. Messages leave in their order, a few at a time, while the page is idle. */
class PersistenceLayerWorkerInstance {
  readonly #callbacks = new Set<MessageListener>();
  readonly #shorten = createRecordShortener();
  readonly #openRequests = new Map<string, (answer?: WorkerAnswer) => void>();
  #outbox: Iterator<MessageToWorker>[] = [];
  #worker: Worker | undefined;
  #isBroken = false;
  #isPostingScheduled = false;

  onMessage(listener: MessageListener) {
    this.#callbacks.add(listener);
  }

  removeMessageListener(listener: MessageListener) {
    this.#callbacks.delete(listener);
  }

  postMessages(messages: Iterable<MessageToWorker>) {
    if (this.#isBroken) return;
    this.#outbox.push(messages[Symbol.iterator]());
    this.#schedulePosting();
  }

  /** The message takes the place of all that still wait, and leaves at once. */
  clearElements() {
    this.#dropOutstandingWork();
    if (!this.#isBroken) this.#post(buildPersistenceLayerActionMessage(buildClearElementsCacheOperation()));
    // The elements of a former user must not stay behind, worker or not.
    if (this.#isBroken) void clearStoredElements();
  }

  async fetchBoards(boardIds: string[]) {
    const answer = await this.#request((requestId) => ({
      type: PersistenceLayerMessageType.FETCH_BOARDS_REQUEST,
      requestId,
      payload: { boardIds },
    }));
    if (answer?.type === PersistenceLayerMessageType.FETCH_BOARDS_RESPONSE) return answer.payload;
    throw new Error('The boards are not in the local database', { cause: answer?.payload });
  }

  /** Waits for all that was posted so far, and answers whether the database holds it. */
  async flush() {
    const answer = await this.#request((requestId) => ({ type: PersistenceLayerMessageType.FLUSH_REQUEST, requestId }));
    return answer?.type === PersistenceLayerMessageType.FLUSH_RESPONSE && answer.payload.isComplete;
  }

  /** Resolves to nothing when no answer will come. */
  async #request(buildMessage: (requestId: string) => MessageToWorker) {
    if (this.#isBroken) return undefined;

    const requestId = randomString(16);
    const answer = new Promise<WorkerAnswer | undefined>((resolve) => this.#openRequests.set(requestId, resolve));
    this.postMessages([buildMessage(requestId)]);
    // A request does not wait until the page is idle: somebody needs the answer.
    this.#postSome();
    return answer;
  }

  #schedulePosting() {
    if (this.#isPostingScheduled || this.#outbox.length === 0) return;

    this.#isPostingScheduled = true;
    const post = () => {
      this.#isPostingScheduled = false;
      this.#postSome();
      this.#schedulePosting();
    };
    rIC(post, { timeout: IDLE_TIMEOUT });
  }

  #postSome() {
    const deadline = performance.now() + POSTING_BUDGET;
    for (let messages = this.#outbox[0]; messages && performance.now() < deadline; messages = this.#outbox[0]) {
      const next = messages.next();
      if (next.done) this.#outbox.shift();
      else this.#post(next.value);
    }
  }

  #post(message: MessageToWorker) {
    try {
      this.#worker ??= this.#startWorker();
      this.#worker.postMessage(this.#shorten(message));
    } catch (error) {
      this.#giveUp(error);
    }
  }

  #startWorker() {
    const worker = new Worker(new URL('./persistenceLayer.worker.ts', import.meta.url), { type: 'module' });
    worker.onmessage = ({ data }: MessageEvent<MessageToWindow>) => this.#receive(data);
    worker.onerror = (event) => this.#giveUp(event.message);
    return worker;
  }

  #receive(message: MessageToWindow) {
    if ('requestId' in message) {
      this.#openRequests.get(message.requestId)?.(message);
      this.#openRequests.delete(message.requestId);
    }
    for (const listener of this.#callbacks) listener(message);
  }

  #dropOutstandingWork() {
    this.#outbox = [];
    for (const resolve of this.#openRequests.values()) resolve();
    this.#openRequests.clear();
  }

  /** The database has missed a change, so nothing more is read from it or built on it. */
  #giveUp(error: unknown) {
    this.#isBroken = true;
    this.#dropOutstandingWork();
    manuallyReportError({ errorMessage: 'The persistence worker failed', level: ROLLBAR_LEVELS.WARNING, error });
  }
}

const instance = new PersistenceLayerWorkerInstance();

/** The worker's thread starts with the first message. */
export const getPersistenceLayerWorkerInstance = () => instance;
