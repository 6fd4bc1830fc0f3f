import { isPlainObject, mapValues } from 'es-toolkit';
import { CacheOperationType } from '#client/cache/utils/cacheOperationTypes.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { countSharedEnds } from '#common/utils/sharedEnds.ts';
import { type MessageToWorker, PersistenceLayerMessageType } from './persistenceLayerCommunicationTypes.ts';

type Fields = Record<string, unknown>;

/** How a value is made out of an earlier one. */
type Delta =
  | { kind: 'same' }
  | { kind: 'new'; value: unknown }
  | { kind: 'fields'; fields: Record<string, Delta> }
  | { kind: 'items'; head: number; items: unknown[]; tail: number };

/** A message whose one record is told by its difference from the one before. */
export type ShortMessage = MessageToWorker & { delta?: Delta };

function compare(before: unknown, after: unknown): Delta {
  if (before === after) return { kind: 'same' };
  if (Array.isArray(before) && Array.isArray(after)) {
    const { head, tail } = countSharedEnds(before, after);
    return { kind: 'items', head, items: after.slice(head, after.length - tail), tail };
  }
  if (isPlainObject(before) && isPlainObject(after)) {
    return { kind: 'fields', fields: mapValues(after as Fields, (value, key) => compare(before[key], value)) };
  }
  return { kind: 'new', value: after };
}

function complete(before: unknown, delta: Delta): unknown {
  switch (delta.kind) {
    case 'same':
      return before;
    case 'new':
      return delta.value;
    case 'fields':
      return mapValues(delta.fields, (field, key) => complete((before as Fields)[key], field));
    case 'items': {
      const items = before as unknown[];
      return [...items.slice(0, delta.head), ...delta.items, ...items.slice(items.length - delta.tail)];
    }
  }
}

function getLoneRecord(message: MessageToWorker) {
  if (message.type !== PersistenceLayerMessageType.ACTION || message.payload.type !== CacheOperationType.AddElements)
    return undefined;
  const { elements } = message.payload;
  return elements.length === 1 ? elements[0] : undefined;
}

const withRecords = (message: MessageToWorker, elements: QVElement[]) =>
  ({ ...message, payload: { ...('payload' in message && message.payload), elements } }) as MessageToWorker;

/** Tells a record by its difference: copying a long text or a large table for every edit would hold up the window. */
export function createRecordShortener() {
  let last: QVElement | undefined;
  return (message: MessageToWorker): ShortMessage => {
    const record = getLoneRecord(message);
    if (!record) return message;
    const delta = last?._id === record._id ? compare(last, record) : undefined;
    last = record;
    return delta ? { ...withRecords(message, []), delta } : message;
  };
}

/** The shortener's other end. Both remember the same record, because messages arrive in their order. */
export function createRecordCompleter() {
  let last: QVElement | undefined;
  return ({ delta, ...message }: ShortMessage): MessageToWorker => {
    const whole = delta ? withRecords(message, [complete(last, delta) as QVElement]) : message;
    last = getLoneRecord(whole) ?? last;
    return whole;
  };
}
