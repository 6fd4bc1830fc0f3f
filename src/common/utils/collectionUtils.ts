export const countOccurrences = <T>(value: T, list: readonly T[] = []): number =>
  list.filter((item) => item === value).length;

type ValueSource<V> = V | ((key: string, index: number, keys: readonly string[]) => V);

export function keysToObject<V>(source: ValueSource<V>): (keys: readonly string[]) => Record<string, V>;
export function keysToObject<V>(source: ValueSource<V>, keys: readonly string[]): Record<string, V>;
export function keysToObject(source: unknown, ...rest: [readonly string[]] | []): unknown {
  const build = (keys: readonly string[]) =>
    Object.fromEntries(
      keys.map((key, index) => [key, typeof source === 'function' ? source(key, index, keys) : source]),
    );
  return rest.length ? build(rest[0]) : build;
}

export const emptyObject = (object: object): Record<string, null> => keysToObject(null, Object.keys(object));

export function getLastNKeys<V>(object: Record<string, V>, n = 1): Record<string, V> {
  const entries = Object.entries(object);
  return entries.length <= n ? object : Object.fromEntries(entries.slice(entries.length - n));
}

export const not = (value: unknown): boolean => !value;

/** The keys of the first object with the values of the second; null where that has none. */
export const objectIntersection = <V>(
  object: object,
  other?: Readonly<Record<string, V | undefined>> | null,
): Record<string, V | null> => keysToObject<V | null>((key) => other?.[key] ?? null, Object.keys(object));

export function createRunningAverage(windowSize: number) {
  const values: number[] = [];
  let sum = 0;
  return {
    add(value: number): number {
      values.push(value);
      sum += value;
      if (values.length > windowSize) sum -= values.shift() || 0;
      return sum / values.length;
    },
    size: () => values.length,
  };
}

export function createKeyIndex<Key extends string>(keys: Iterable<Key>) {
  const index = {} as Record<Key, true>;
  for (const key of keys) index[key] = true;
  return index;
}

export const asBoolMap = (keys?: Iterable<string> | null) => createKeyIndex(keys || []);

type Predicate<T, Answer> = (value: T) => Answer;

/** Joins the answers as `&&` does. */
export function predicates<T, Answer>(tests?: readonly Predicate<T, Answer>[]): Predicate<T, Answer | true>;
export function predicates<T, Answer>(tests: readonly Predicate<T, Answer>[] | undefined, value: T): Answer | true;
export function predicates<T>(tests: readonly Predicate<T, unknown>[] = [], ...rest: [T] | []): unknown {
  const testAll = (value: T) => tests.reduce<unknown>((answer, test) => answer && test(value), true);
  return rest.length ? testAll(rest[0]) : testAll;
}

export const hasBit = (bits: number, value: number): boolean => (value & bits) === bits;

/** Compares by JSON text, so key order counts; items without such a text are dropped. */
export function removeDuplicateObjects<T>(items: readonly T[]): T[] {
  const texts = new Set(items.map((item) => JSON.stringify(item)));
  return [...texts].filter(Boolean).map((text) => JSON.parse(text));
}

const PLAIN_TYPES = new Set(['undefined', 'string', 'number', 'boolean']);

/** The paths that hold something other than plain data, or lead back to an object that contains them. */
export function findUnserializablePaths(root: unknown): string[] {
  const walk = (value: unknown, path: string, parents: readonly unknown[]): string[] => {
    if (value === null || PLAIN_TYPES.has(typeof value)) return [];
    if (typeof value !== 'object' || parents.includes(value)) return [path];
    const lineage = [...parents, value];
    if (Array.isArray(value)) return value.flatMap((item, index) => walk(item, `${path}[${index}]`, lineage));
    return Object.entries(value).flatMap(([key, member]) => walk(member, path ? `${path}.${key}` : key, lineage));
  };
  return walk(root, '', []);
}
