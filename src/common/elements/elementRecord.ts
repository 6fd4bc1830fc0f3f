import { isPlainObject } from 'es-toolkit';
import { Map as ImMap, List } from 'immutable';
import { isEqualJson } from '../utils/equality.ts';
import { readField } from '../utils/immutableHelper.ts';
import { isCollection } from '../utils/persistentValues.ts';
import { getKeysWith } from './contentFields.ts';
import type { ElementContent, ElementLocation, ImQVElement, QVElement } from './elementModel.ts';

type Fields = Record<string, unknown>;
type StoredMap = ImMap<string, unknown>;
type Convert = (value: unknown, held: unknown, key: string) => unknown;

const PLAIN_CONTENT_KEYS: ReadonlySet<string> = new Set(getKeysWith('isPlain', true));

/** Every element has these fields, and they are read all the time. As maps they would slow down every large board. */
const PLAIN_ELEMENT_KEYS = new Set(['location', 'meta']);

const asMap = (value: unknown) => (isCollection(value) && ImMap.isMap(value) ? (value as StoredMap) : undefined);
const asPlain = (value: unknown) => (isCollection(value) ? value.toJS() : value);

/** Undefined fields are left out, as they are on the way through JSON: all processes end with equal records. */
function toMap(fields: Fields, held: StoredMap | undefined, convert: Convert): StoredMap {
  let changed = false;
  const map = ImMap<string, unknown>().withMutations((draft) => {
    for (const key of Object.keys(fields)) {
      if (fields[key] === undefined) continue;
      const heldValue = held?.get(key);
      const value = convert(fields[key], heldValue, key);
      changed ||= value !== heldValue;
      draft.set(key, value);
    }
  });
  return held && !changed && held.size === map.size ? held : map;
}

function toList(items: unknown[], held: unknown): List<unknown> {
  const heldList = List.isList(held) ? held : undefined;
  const stored = items.map((item, index) => toStored(item, heldList?.get(index)));
  const unchanged = heldList?.size === stored.length && stored.every((item, index) => item === heldList.get(index));
  return unchanged ? heldList : List(stored);
}

function toStored(value: unknown, held: unknown): unknown {
  if (typeof value !== 'object' || value === null || value === held) return value;
  const plain = asPlain(value);
  if (Array.isArray(plain)) return toList(plain, held);
  return isPlainObject(plain) ? toMap(plain, asMap(held), toStored) : value;
}

/** Copies the given fields, since they go on living in an action. */
function toPlainFields(value: unknown, held: unknown): unknown {
  if (typeof value !== 'object') return value;
  const plain = asPlain(value);
  if (isEqualJson(plain, held)) return held;
  if (!isPlainObject(plain)) return plain;

  const copy: Fields = {};
  for (const key of Object.keys(plain)) {
    if (plain[key] !== undefined) copy[key] = toPlainFields(plain[key], readField(held, key));
  }
  return copy;
}

const toContentField: Convert = (value, held, key) => {
  if (!PLAIN_CONTENT_KEYS.has(key)) return toStored(value, held);
  const plain = asPlain(value);
  return isEqualJson(plain, held) ? held : plain;
};

const toElementField: Convert = (value, held, key) => {
  if (PLAIN_ELEMENT_KEYS.has(key)) return toPlainFields(value, held);
  if (key !== 'content') return toStored(value, held);
  const plain = asPlain(value);
  return isPlainObject(plain) ? toMap(plain, asMap(held), toContentField) : toStored(plain, held);
};

/**
 * Makes the store's record, with both `id` and `_id`, from plain data. The data replaces the held record whole,
 * but every value that arrives equal keeps its identity, up to the record itself.
 */
export function toElementRecord(element: Partial<QVElement>, held?: ImQVElement): ImQVElement {
  const id = element.id ?? element._id;
  return toMap({ ...element, id, _id: id }, held, toElementField);
}

function toPlain(value: unknown): unknown {
  if (isCollection(value) && List.isList(value)) return value.toArray().map(toPlain);
  const map = asMap(value);
  if (!map) return value;

  const fields: Fields = {};
  map.forEach((field, key) => {
    fields[key] = toPlain(field);
  });
  return fields;
}

/** The plain parts of the record, most of it, are not copied: change nothing inside the result. */
export const toPlainElement = (record: ImQVElement) => toPlain(record) as QVElement;

/** Lays the changes over the content key by key. Null is stored; undefined changes nothing, as it is never sent. */
export function withContentChanges(record: ImQVElement, changes: ElementContent): ImQVElement {
  const held = asMap(record.get('content')) ?? ImMap<string, unknown>();
  let content = held;
  for (const [key, value] of Object.entries(changes)) {
    if (value !== undefined) content = content.set(key, toContentField(value, held.get(key), key));
  }
  return content === held ? record : record.set('content', content);
}

export const withLocation = (record: ImQVElement, location: ElementLocation): ImQVElement =>
  record.set('location', toPlainFields(location, record.get('location')));
