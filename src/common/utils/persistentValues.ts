// Recognises persistent values without importing their library, which cannot be bundled in part. The persistence
// worker shares the accessors and selectors that stand on this module, and only ever sees plain data.
import type { Collection, ValueObject } from 'immutable';

/** The marks by which copies of the library know each other's values. */
type Marked = { '@@__IMMUTABLE_ITERABLE__@@'?: boolean; '@@__IMMUTABLE_RECORD__@@'?: boolean } | null | undefined;

export const isCollection = (value: unknown): value is Collection<unknown, unknown> =>
  Boolean((value as Marked)?.['@@__IMMUTABLE_ITERABLE__@@']);

export const isPersistent = (value: unknown): value is ValueObject =>
  isCollection(value) || Boolean((value as Marked)?.['@@__IMMUTABLE_RECORD__@@']);

/** Persistent values are compared by content, all others by identity. */
export const isSameValue = (a: unknown, b: unknown): boolean =>
  Object.is(a, b) || (isPersistent(a) && isPersistent(b) && a.equals(b));
