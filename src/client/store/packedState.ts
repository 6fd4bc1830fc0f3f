// Slices mix persistent and plain values. Packed, each says which it was, so no list of them has to be kept up.
import { type Collection, Map as ImMap, Set as ImSet, isKeyed, List, OrderedMap, OrderedSet } from 'immutable';

/** An ordered collection is also one of the unordered kind, so it stands first. */
const COLLECTIONS = {
  OrderedMap: { is: OrderedMap.isOrderedMap, create: OrderedMap },
  Map: { is: ImMap.isMap, create: ImMap },
  OrderedSet: { is: OrderedSet.isOrderedSet, create: OrderedSet },
  Set: { is: ImSet.isSet, create: ImSet },
  List: { is: List.isList, create: List },
};
type Kind = keyof typeof COLLECTIONS;
const KINDS = Object.keys(COLLECTIONS) as Kind[];

/** Survives JSON and the structured clone. */
export type Packed = { kind: Kind; keys?: unknown[]; items: Packed[] } | { value: unknown };

/** Some of the store's slices. Those that are missing start from their initial values in a new store. */
export type PartialState = ImMap<string, unknown>;

function pack(value: unknown): Packed {
  const kind = KINDS.find((name) => COLLECTIONS[name].is(value));
  if (!kind) return { value };
  const collection = value as Collection<unknown, unknown>;
  const items = [...collection.values()].map(pack);
  return { kind, keys: isKeyed(collection) ? [...collection.keys()] : undefined, items };
}

function unpack(packed: Packed): unknown {
  if (!('kind' in packed)) return packed.value;
  const { kind, keys } = packed;
  const items = packed.items.map(unpack);
  const create = COLLECTIONS[kind].create as (items: unknown[]) => unknown;
  return create(keys ? keys.map((key, index) => [key, items[index]]) : items);
}

/** Leave the elements out: they are nearly all of a state, and far smaller as plain elements. */
export const packState = (state: PartialState) => pack(state);

export function unpackState(packed: Packed): PartialState {
  const state = unpack(packed);
  if (!ImMap.isMap(state)) throw new Error('The packed state is damaged');
  return state as PartialState;
}
