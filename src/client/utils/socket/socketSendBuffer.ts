import { uniq } from 'es-toolkit';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { splitAction } from '#common/actions/splitAction.ts';
import { isCommentChange } from '#common/comments/commentActions.ts';
import { COMMENT_ID_PREFIX, COMMENTS_ADD } from '#common/comments/commentConstants.ts';
import type { TextBases } from '#common/documentEditor/merge/textBases.ts';
import type { ElementAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_DUPLICATE_CONTENTS } from '#common/elements/elementConstants.ts';
import { getClientId, isIdFromFuture, toPastId, withClientId } from '#common/uid/idValidator.ts';
import { randomString } from '#common/uid/randomString.ts';
import { CLIENT_ID_LENGTH, ELEMENT_ID_REGEX_STR } from '#common/uid/uidConstants.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { PreparedServerAction } from '#common/utils/socket/socketTypes.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { RecordKeeper } from '../../offline/unsaved/recordKeeper.ts';
import { getEditedElementIds } from './editedElementIds.ts';

/** `wholeText` is kept back when a difference of texts is sent. With `isWhole`, long texts go as they are. */
export type Emission = PreparedServerAction & {
  emissionId: string;
  wholeText?: unknown;
  wholeTextBases?: TextBases;
  isWhole?: boolean;
};

/** The entries leave in the order of their ids, which those of all tabs share. */
export type SendBufferEntry = { id: number; eventName: string; action: Emission };

const EMISSION_ID_LENGTH = 22;

const ELEMENT_IDS = new RegExp(`(?<![0-9a-zA-Z])${ELEMENT_ID_REGEX_STR}(?![0-9a-zA-Z])`, 'g');

/** The ids of the elements and comments that an action is about. */
const listAllIds = (action: Emission) => [
  ...getEditedElementIds(action),
  ...flattenBatch(action).flatMap((member) =>
    isCommentChange(member) ? [member._id.slice(COMMENT_ID_PREFIX.length)] : [],
  ),
];

/** The ids that an action gives to something new. What an undo brings back has had its own before. */
const listNewIds = (action: Emission) =>
  flattenBatch(action).flatMap((member) => {
    if (action.isReplay) return [];
    if (isCommentChange(member))
      return member.type === COMMENTS_ADD ? [member._id.slice(COMMENT_ID_PREFIX.length)] : [];
    const edit = member as ElementAction;
    if (edit.type === ELEMENT_CREATE) return [edit.id];
    if (edit.type !== ELEMENT_DUPLICATE_CONTENTS) return [];
    return edit.elements
      .flatMap(({ newElementId, descendants = [] }) => [{ newElementId }, ...descendants])
      .map(({ newElementId }) => newElementId);
  });

const isEntry = (value: unknown): value is SendBufferEntry =>
  typeof propIn(['action', 'emissionId'], value) === 'string' &&
  typeof propIn(['action', 'user', '_id'], value) === 'string';

const getPrefix = (userId: string) => `edit ${userId} `;

const getKey = ({ action }: SendBufferEntry) => getPrefix(action.user._id) + action.emissionId;

/** The records of a stored list of entries, whatever its keys are: each entry names its own. */
export const toEntryRecords = (stored: unknown) =>
  Object.values(stored ?? {})
    .filter(isEntry)
    .map((entry): [string, SendBufferEntry] => [getKey(entry), entry]);

/** Splits an entry that is too large for the service. The same parts come of it in every tab and at every start. */
function splitEntry(entry: SendBufferEntry): SendBufferEntry[] {
  const parts = splitAction(entry.action);
  if (parts.length === 1) return [entry];
  const { emissionId } = entry.action;
  return parts.map((part, index) => ({
    ...entry,
    id: entry.id + index / parts.length,
    action: { ...part, emissionId: `${emissionId}.${index}`, partOf: emissionId },
  }));
}

/** The emissions that the service has not answered yet, oldest first. Each belongs to the user who made it. */
export function socketSendBuffer(records: RecordKeeper) {
  let held = new Map<string, SendBufferEntry>();
  /** By the former ones, which the page may still use. */
  const renewedIds = new Map<string, string>();
  let lastId = 0;

  function hold(entry: SendBufferEntry) {
    held.set(entry.action.emissionId, entry);
    records.put(getKey(entry), entry);
  }

  function withRenewedIds<Value>(value: Value): Value {
    if (renewedIds.size === 0) return value;
    const text = JSON.stringify(value);
    const renewed = text.replace(ELEMENT_IDS, (id) => renewedIds.get(id) ?? id);
    return renewed === text ? value : JSON.parse(renewed);
  }

  const getEntries = (userId: string) => [...held.values()].filter(({ action }) => action.user._id === userId);

  /** Other things may lie in what gets a new id, or hang on it, so all entries get it. Answers the former ids. */
  function renew(entries: SendBufferEntry[], ids: string[], toNewId: (id: string) => string) {
    for (const id of ids) renewedIds.set(id, toNewId(id));
    for (const entry of ids.length > 0 ? entries : []) {
      const renewed = withRenewedIds(entry);
      if (renewed !== entry) hold(renewed);
    }
    return ids;
  }

  function* getWaiting(userId: string | undefined) {
    for (const { action } of held.values()) if (action.user._id === userId) yield action;
  }

  return {
    save: records.save,
    getWaiting,

    /** The storage is full or out of order, so what is held here would be lost with the process. */
    isAtRisk: () => records.isFailing() && held.size > 0,

    getNextAction: (userId: string): Emission | undefined => getWaiting(userId).next().value ?? undefined,

    addActionToBuffer(action: PreparedServerAction) {
      lastId = Math.max(getCurrentTime(), lastId + 1);
      const emission = { ...withRenewedIds(action), emissionId: randomString(EMISSION_ID_LENGTH) };
      splitEntry({ id: lastId, eventName: SOCKET_EVENT_NAMES.ACTION, action: emission }).forEach(hold);
    },

    removeActionFromBuffer({ emissionId }: Emission) {
      const entry = held.get(emissionId);
      held.delete(emissionId);
      if (entry) records.remove(getKey(entry));
    },

    /** Takes out what was refused. Answers false where another tab has sent it too, and has told its user by now. */
    async takeRefused({ emissionId }: Emission) {
      const entry = held.get(emissionId);
      held.delete(emissionId);
      return !entry || records.take(getKey(entry));
    },

    /** Gives what was made while this device's clock was ahead the ids of earlier days. */
    renewFutureIds(userId: string) {
      const entries = getEntries(userId);
      const ids = uniq(entries.flatMap(({ action }) => listAllIds(action))).filter(isIdFromFuture);
      return renew(entries, ids, toPastId);
    },

    /**
     * Gives what was made under a client id that has become somebody else's another one. It comes from the refused
     * emission, so that every tab finds the same.
     */
    renewForeignIds(refused: Emission) {
      const clientId = refused.emissionId.slice(0, CLIENT_ID_LENGTH);
      const foreignIds = uniq(listNewIds(refused).map(getClientId));
      const entries = foreignIds.includes(clientId) ? [] : getEntries(refused.user._id);
      const ids = uniq(entries.flatMap(({ action }) => listNewIds(action)));
      const isForeign = (id: string) => foreignIds.includes(getClientId(id));
      return { clientId, foreignIds, ids: renew(entries, ids.filter(isForeign), (id) => withClientId(id, clientId)) };
    },

    /** Takes on what earlier runs and other tabs have stored for this user. Answers whether there was anything. */
    async restore(userId: string) {
      const stored = await records.list(getPrefix(userId));
      const sizeBefore = held.size;
      for (const [key, entry] of stored) {
        if (!isEntry(entry) || held.has(entry.action.emissionId)) continue;
        const parts = splitEntry(entry);
        if (parts.length > 1) records.remove(key);
        for (const part of parts) parts.length > 1 ? hold(part) : held.set(part.action.emissionId, part);
      }
      const entries = [...held.values()].toSorted((first, second) => first.id - second.id);
      held = new Map(entries.map((entry) => [entry.action.emissionId, entry]));
      lastId = Math.max(lastId, entries.at(-1)?.id ?? 0);
      return held.size > sizeBefore;
    },
  };
}

export type SendBuffer = ReturnType<typeof socketSendBuffer>;
