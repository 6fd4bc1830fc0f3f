// Recognises persistent values without importing their library, which cannot be bundled in part. The persistence
// worker shares the accessors and selectors that stand on this module, and only ever sees plain data.
import type { Collection, ValueObject } from 'immutable';

/** The marks by which copies of the library know each other's values. */
type Marked = Partial<Record<'@@__IMMUTABLE_ITERABLE__@@' | '@@__IMMUTABLE_RECORD__@@' | 'equals', unknown>> | null;

/** Persistent values inherit their mark. Stored data can only have it as a key of its own, and has no methods. */
const hasMethods = (value: unknown) => typeof (value as Marked)?.equals === 'function';

export const isCollection = (value: unknown): value is Collection<unknown, unknown> =>
  Boolean((value as Marked)?.['@@__IMMUTABLE_ITERABLE__@@']) && hasMethods(value);

export const isPersistent = (value: unknown): value is ValueObject =>
  isCollection(value) || (Boolean((value as Marked)?.['@@__IMMUTABLE_RECORD__@@']) && hasMethods(value));

/** Persistent values are compared by content, all others by identity. */
export const isSameValue = (a: unknown, b: unknown): boolean =>
  Object.is(a, b) || (isPersistent(a) && isPersistent(b) && a.equals(b));
