import { isPlainObject } from 'es-toolkit';
import { is, isIndexed, isKeyed, isRecord } from 'immutable';

type Path = readonly (string | number)[];

export type Difference =
  | { kind: 'CHANGED'; path: Path; before: unknown; after: unknown }
  | { kind: 'ADDED'; path: Path; after: unknown }
  | { kind: 'DELETED'; path: Path }
  /** An item that the longer of two lists has at its end. */
  | { kind: 'ARRAY'; path: Path; index: number; item: unknown };

function readFields(value: unknown): Map<string, unknown> | undefined {
  if (isKeyed(value)) return new Map([...value].map(([key, field]) => [String(key), field]));
  if (isRecord(value)) return readFields(value.toSeq());
  return isPlainObject(value) ? new Map(Object.entries(value)) : undefined;
}

const readItems = (value: unknown): readonly unknown[] | undefined =>
  Array.isArray(value) || isIndexed(value) ? [...value] : undefined;

/** What is the very same value on both sides is not looked into, so a large state costs little. */
export function getDifferences(before: unknown, after: unknown, path: Path = []): Difference[] {
  if (Object.is(before, after)) return [];

  const [oldItems, items] = [readItems(before), readItems(after)];
  if (oldItems && items) {
    const shared = Math.min(oldItems.length, items.length);
    const longer = oldItems.length > items.length ? oldItems : items;
    return [
      ...items.slice(0, shared).flatMap((item, index) => getDifferences(oldItems[index], item, [...path, index])),
      ...longer.slice(shared).map((item, offset) => ({ kind: 'ARRAY' as const, path, index: shared + offset, item })),
    ];
  }

  const [oldFields, fields] = [readFields(before), readFields(after)];
  if (oldFields && fields) {
    return [...new Set([...oldFields.keys(), ...fields.keys()])].flatMap((key): Difference[] => {
      const fieldPath = [...path, key];
      if (!fields.has(key)) return [{ kind: 'DELETED', path: fieldPath }];
      if (!oldFields.has(key)) return [{ kind: 'ADDED', path: fieldPath, after: fields.get(key) }];
      return getDifferences(oldFields.get(key), fields.get(key), fieldPath);
    });
  }
  return is(before, after) ? [] : [{ kind: 'CHANGED', path, before, after }];
}
