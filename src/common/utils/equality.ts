import { isEqualWith, isPlainObject } from 'es-toolkit';
import { isPersistent, isSameValue } from './persistentValues.ts';

/** Dates, native maps and the like keep their content outside their keys, so they only equal themselves. */
export function shallowEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, index) => Object.is(item, b[index]));
  }
  if (!isPlainObject(a) || !isPlainObject(b)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length && keys.every((key) => Object.hasOwn(b, key) && Object.is(a[key], b[key]))
  );
}

export const deepEqual = (a: unknown, b: unknown): boolean =>
  isEqualWith(a, b, (left, right) =>
    isPersistent(left) || isPersistent(right) ? isSameValue(left, right) : undefined,
  );

const hasSameValues = (a: Record<string, unknown>, b: Record<string, unknown>) => {
  for (const key in a) if (!isEqualJson(a[key], b[key])) return false;
  for (const key in b) if (a[key] === undefined && b[key] !== undefined) return false;
  return true;
};

/** Compares data that travels as JSON, where an undefined field is a missing one. Much faster than `deepEqual`. */
export function isEqualJson(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false;
  if (Array.isArray(a) || Array.isArray(b)) {
    return (
      Array.isArray(a) && Array.isArray(b) && a.length === b.length && a.every((item, at) => isEqualJson(item, b[at]))
    );
  }
  return hasSameValues(a as Record<string, unknown>, b as Record<string, unknown>);
}
