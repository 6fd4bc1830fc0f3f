import { type Collection, isCollection } from 'immutable';

type Persistent = Collection<string, unknown>;

/** One field of a persistent map or a plain record. It runs for every element on every sort, so it is not curried. */
export function readField(holder: unknown, key: string): unknown {
  if (typeof holder !== 'object' || holder === null) return undefined;
  return isCollection(holder) ? (holder as Persistent).get(key) : (holder as Record<string, unknown>)[key];
}

const plainCopies = new WeakMap<object, unknown>();

/** The plain form of a value. One persistent value always gives the same copy, so results compare by identity. */
export function toPlainValue(value: unknown): unknown {
  if (typeof value !== 'object' || !isCollection(value)) return value;
  if (!plainCopies.has(value)) plainCopies.set(value, value.toJS());
  return plainCopies.get(value);
}
