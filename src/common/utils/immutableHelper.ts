import { isEmpty as hasNoEntries } from 'es-toolkit/compat';
import type { Collection } from 'immutable';
import { isCollection, isPersistent } from './persistentValues.ts';

// These accessors read persistent and plain data alike. The data comes last, and an empty value
// (null, 0, '' and so on) passes through unchanged. The caller names the type it expects to find.

type Key = string | number;
type Path = readonly Key[];
type Members = Record<Key, unknown>;
type Gettable = { get(key: Key): unknown };

export const isFunction = (value: unknown): value is (...args: never[]) => unknown => typeof value === 'function';

/**
 * All accessors are built on this one. An empty holder has no fields. Not curried: it runs for every element of a sort.
 */
export function readField(holder: unknown, key: Key): unknown {
  if (!holder) return undefined;
  return isPersistent(holder) ? (holder as unknown as Gettable).get(key) : (holder as Members)[key];
}

const readKey = (key: Key, value: unknown) => value && readField(value, key);

function readPath(path: Path, value: unknown): unknown {
  if (!value) return value;
  let current: unknown = value;
  for (const key of path) current = readField(current, key);
  return current;
}

export function prop<V = unknown>(key: Key): (value: unknown) => V | undefined;
export function prop<V = unknown>(key: Key, value: unknown): V | undefined;
export function prop(key: Key, ...rest: unknown[]): unknown {
  return rest.length ? readKey(key, rest[0]) : (value: unknown) => readKey(key, value);
}

export function propIn<V = unknown>(path: Path): (value: unknown) => V | undefined;
export function propIn<V = unknown>(path: Path, value: unknown): V | undefined;
export function propIn(path: Path, ...rest: unknown[]): unknown {
  return rest.length ? readPath(path, rest[0]) : (value: unknown) => readPath(path, value);
}

export function propFrom<V = unknown>(value: unknown): (key: Key) => V | undefined;
export function propFrom<V = unknown>(value: unknown, key: Key): V | undefined;
export function propFrom(value: unknown, ...rest: [Key] | []): unknown {
  return rest.length ? readKey(rest[0], value) : (key: Key) => readKey(key, value);
}

/** The result of the value's own method, or undefined when it has none of that name. */
function callIfPresent<R>(method: string, value: unknown): R | undefined {
  const member = (value as Members | null | undefined)?.[method];
  return typeof member === 'function' ? member.call(value) : undefined;
}

export function getKeys<K>(value: { keys(): Iterable<K> } | null | undefined): K[];
export function getKeys(value: unknown): string[];
export function getKeys(value: unknown): unknown[] {
  if (!value) return [];
  return [...(callIfPresent<Iterable<unknown>>('keys', value) ?? Object.keys(value))];
}

export const toIdArray = <K>(collection: Collection.Keyed<K, unknown>): K[] => [...collection.keys()];

/** The number of items of an array or a persistent collection; a plain object has none. */
export function length(value: unknown): number {
  if (Array.isArray(value)) return value.length;
  return isCollection(value) ? value.count() : 0;
}

export function objectSize(value: unknown): number {
  if (!value) return 0;
  const { size } = value as Members;
  return typeof size === 'number' ? size : Object.keys(value).length;
}

export const isEmpty = (value: unknown): boolean =>
  !value || (callIfPresent<boolean>('isEmpty', value) ?? hasNoEntries(value));

export const asObject = <T = unknown>(value: unknown): T => callIfPresent<T>('toJS', value) ?? (value as T);

const plainCopies = new WeakMap<object, unknown>();

/** As `asObject`, but one persistent value always gives the same copy, so results compare by identity. */
export function toPlainValue(value: unknown): unknown {
  if (typeof value !== 'object' || !isCollection(value)) return value;
  if (!plainCopies.has(value)) plainCopies.set(value, value.toJS());
  return plainCopies.get(value);
}

export const asShallowObject = <T = unknown>(value: unknown): T => callIfPresent<T>('toObject', value) ?? (value as T);

export function toArray<V>(value: readonly V[] | Collection<unknown, V>): V[];
export function toArray<V>(value: readonly V[] | Collection<unknown, V> | null | undefined): V[] | undefined;
export function toArray<V = unknown>(value: unknown): V[] | undefined;
export function toArray(value: unknown): unknown {
  if (!value || Array.isArray(value)) return value;
  return isCollection(value) ? [...value.values()] : [];
}

type Foldable<V> = readonly V[] | Collection<unknown, V> | Readonly<Record<string, V>>;

export function safeForEach<V, K = Key>(
  visit: (value: V, key: K, collection: Foldable<V>) => void,
  collection: Foldable<V>,
): void {
  safeReduce<V, void, K>((_nothing, value, key) => visit(value, key, collection), undefined, collection);
}

export function safeReduce<V, R, K = Key>(
  step: (accumulator: R, value: V, key: K, collection: Foldable<V>) => R,
  initial: R,
  collection: Foldable<V>,
): R {
  const entries =
    Array.isArray(collection) || isCollection(collection) ? collection.entries() : Object.entries(collection);
  let accumulator = initial;
  for (const [key, value] of entries as Iterable<[K, V]>) accumulator = step(accumulator, value, key, collection);
  return accumulator;
}
