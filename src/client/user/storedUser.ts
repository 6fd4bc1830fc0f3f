import { fromJS, Map as ImMap, is, type MapOf } from 'immutable';
import type { UserRecord } from '#common/users/userModel.ts';

/** Fields that are persistent maps and lists in the store; the readers of `userPropertyUtils` look into them. */
type NestedField =
  'name' | 'image' | 'flags' | 'experiments' | 'settings' | 'segments' | 'googleScopes' | 'usedPlatforms';

export type StoredUserFields = Omit<UserRecord, NestedField> & Partial<Record<NestedField, unknown>>;

/** Presence can be known before the record is, so even `_id` may be missing. */
export type StoredUser = MapOf<Partial<StoredUserFields>>;

type AnyMap = ImMap<unknown, unknown>;

function mergeValues(held: unknown, incoming: unknown): unknown {
  if (ImMap.isMap(held) && ImMap.isMap(incoming)) return held.mergeWith(mergeValues, incoming as AnyMap);
  return is(held, incoming) ? held : incoming;
}

/** Merges maps at every depth and replaces lists, which the library's own deep merge would join. */
export const mergeDeeply = <Held extends object>(held: Held, changes: object = {}) =>
  mergeValues(held, fromJS(changes)) as Held;
