import { splitAction } from '#common/actions/splitAction.ts';
import { randomString } from '#common/uid/randomString.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { PreparedServerAction } from '#common/utils/socket/socketTypes.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';

/** `wholeText` is kept back when a difference of texts is sent. */
export type Emission = PreparedServerAction & { emissionId: string; wholeText?: unknown };

/** `setAside` marks an entry that kept breaking the connection: it stays stored, but is not sent. */
export type SendBufferEntry = { id: number; eventName: string; action: Emission; setAside?: boolean };

type StoredSendBuffer = Record<number, SendBufferEntry>;

/** Where the stored copy lives. Several buffers may share one, and both functions may throw. */
export type SendBufferStorage = { read(): unknown; write(entries: StoredSendBuffer): void };

const SAVE_DELAY = 250;
const EMISSION_ID_LENGTH = 22;

const isEntry = (value: unknown): value is SendBufferEntry =>
  typeof propIn(['action', 'emissionId'], value) === 'string' &&
  typeof propIn(['action', 'user', '_id'], value) === 'string';

type Entry = Omit<SendBufferEntry, 'id'>;
type Entries = Map<string, Entry>;

/** Splits an entry that is too large for the service. The same parts come of it in every tab and at every start. */
function splitEntry(entry: Entry): Entry[] {
  const parts = splitAction(entry.action);
  if (parts.length === 1) return [entry];
  const { emissionId } = entry.action;
  return parts.map((part, index) => ({
    ...entry,
    action: { ...part, emissionId: `${emissionId}.${index}`, partOf: emissionId },
  }));
}

const toEntries = (entries: Entry[]): Entries =>
  new Map(entries.flatMap(splitEntry).map((entry) => [entry.action.emissionId, entry]));

/** Number keys are listed in rising order, which is the order of the buffer. */
const fromStored = (stored: unknown): Entries => toEntries(Object.values(stored ?? {}).filter(isEntry));

const toStored = (entries: Entries): StoredSendBuffer =>
  Object.fromEntries([...entries.values()].map((entry, index) => [index + 1, { ...entry, id: index + 1 }]));

/** The emissions that the service has not answered yet, oldest first. Each belongs to the user who made it. */
export function socketSendBuffer(storage: SendBufferStorage) {
  let held: Entries = new Map();
  /** Settled here, but possibly still in the stored copy. */
  const settledIds = new Set<string>();
  let saveTimer: ReturnType<typeof setTimeout> | undefined;
  let hasSaveFailed = false;

  function readStored(): Entries {
    try {
      return fromStored(storage.read());
    } catch (error) {
      manuallyReportError({ errorMessage: 'Unable to read the send buffer', error });
      return new Map();
    }
  }

  /** The stored copy with this buffer's changes laid over it. Other tabs' entries stay where they are. */
  function mergeWithStored(): Entries {
    const merged = readStored();
    for (const emissionId of settledIds) merged.delete(emissionId);
    for (const [emissionId, entry] of held) merged.set(emissionId, entry);
    return merged;
  }

  /** Brings the stored copy up to date at once. Call it before the process ends. */
  function save() {
    clearTimeout(saveTimer);
    saveTimer = undefined;
    if (held.size === 0 && settledIds.size === 0) return;
    try {
      storage.write(toStored(mergeWithStored()));
      settledIds.clear();
      hasSaveFailed = false;
    } catch (error) {
      hasSaveFailed = true;
      manuallyReportError({ errorMessage: 'Unable to store the send buffer', error });
    }
  }

  function saveSoon() {
    saveTimer ??= setTimeout(save, SAVE_DELAY);
  }

  function* getWaiting(userId: string | undefined) {
    for (const { action, setAside } of held.values()) {
      if (action.user._id === userId && !setAside) yield action;
    }
  }

  return {
    save,
    getWaiting,

    /** The storage is full or out of order, so what is held here would be lost with the process. */
    isAtRisk: () => hasSaveFailed && held.size > 0,

    getNextAction: (userId: string): Emission | undefined => getWaiting(userId).next().value ?? undefined,

    addActionToBuffer(action: PreparedServerAction) {
      const emissionId = randomString(EMISSION_ID_LENGTH);
      const entry = { eventName: SOCKET_EVENT_NAMES.ACTION, action: { ...action, emissionId } };
      for (const [id, part] of toEntries([entry])) held.set(id, part);
      saveSoon();
    },

    removeActionFromBuffer({ emissionId }: Emission) {
      held.delete(emissionId);
      settledIds.add(emissionId);
      saveSoon();
    },

    markSetAside({ emissionId }: Emission, setAside: boolean) {
      const entry = held.get(emissionId);
      if (entry) held.set(emissionId, { ...entry, setAside });
      saveSoon();
    },

    /**
     * Takes on what earlier runs and other tabs have stored for this user, in the order in which it was stored.
     * Answers whether there was anything.
     */
    restore(userId: string) {
      const sizeBefore = held.size;
      const isWanted = ({ action, setAside }: Entry) =>
        held.has(action.emissionId) || (action.user._id === userId && !setAside);
      held = new Map([...mergeWithStored()].filter(([, entry]) => isWanted(entry)));
      return held.size > sizeBefore;
    },
  };
}

export type SendBuffer = ReturnType<typeof socketSendBuffer>;
