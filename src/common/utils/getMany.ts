import { Map as ImMap, OrderedMap } from 'immutable';

/** A key that the map lacks is kept without a value; a key that holds null is left out. */
export function getMany<K, V>(keys: Iterable<K>, map: ImMap<K, V>): ImMap<K, V | undefined>;
export function getMany<T>(keys: Iterable<unknown>, map: T): T;
export function getMany(keys: Iterable<unknown>, map: unknown): unknown {
  if (!ImMap.isMap(map)) return map;
  // A plain persistent map forgets its insertion order once it holds more than eight keys.
  return OrderedMap().withMutations((picked) => {
    for (const key of keys) {
      const value = map.get(key);
      if (value !== null) picked.set(key, value);
    }
  });
}
