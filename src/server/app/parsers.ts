import { isPlainObject } from 'es-toolkit';
import { isAppError } from '#common/error/AppError.ts';
import { type Fields, MAX_TEXT_LENGTH } from './http/input.ts';
import { badRequest } from './http/refusals.ts';

/** Checks a value from outside and answers what may be trusted of it. Refuses anything else as a bad request. */
export type Parser<Value> = (value: unknown) => Value;

const checked =
  <Value>(isValid: (value: unknown) => value is Value): Parser<Value> =>
  (value) => {
    if (!isValid(value)) throw badRequest('The request is malformed.');
    return value;
  };

/** SQLite reads 1,000 levels. A record has a few around what was sent. */
const MAX_DEPTH = 500;

/** A value with such a key passes for one of the windows' store, or fails whoever asks for its text. */
const isPretence = (key: string) => key.startsWith('@@') || key in Object.prototype;

/** No script puts more than a few marks on a letter. Browsers take minutes to lay out one with tens of thousands. */
const OVERLOADED_LETTER = /(?<!\p{M})\p{M}{500}/u;

export const isLaidOutSoon = (written: string) => !OVERLOADED_LETTER.test(written);

type TextCheck = (written: string) => boolean;

function isPlain(levels: number, value: unknown, isGoodText: TextCheck): boolean {
  if (typeof value === 'string') return isGoodText(value);
  if (typeof value !== 'object' || value === null || ArrayBuffer.isView(value)) return true;
  if (levels === 0 || (!Array.isArray(value) && Object.keys(value).some(isPretence))) return false;
  return Object.values(value).every((inner) => isPlain(levels - 1, inner, isGoodText));
}

/** For all that may be stored or passed on. Nobody writes anything deeper, and the database could not look into it any more. */
export function requirePlain(value: unknown, isGoodText: TextCheck = () => true) {
  if (!isPlain(MAX_DEPTH, value, isGoodText)) throw badRequest('The content is malformed, or nested too deeply.');
}

export const textUpTo = (maxLength: number) =>
  checked((value): value is string => typeof value === 'string' && value.length <= maxLength);

export const text = textUpTo(MAX_TEXT_LENGTH);
/** For names by which something is kept. Every real one is shorter. */
export const shortText = textUpTo(64);
/** For what people write on their boards. Only the whole record has a limit, which its store knows. */
export const contentText = textUpTo(Number.POSITIVE_INFINITY);
export const flag = checked((value) => typeof value === 'boolean');
export const number = checked((value): value is number => Number.isFinite(value));
export const wholeNumber = checked((value): value is number => Number.isSafeInteger(value));
export const time = checked(
  (value): value is number => typeof value === 'number' && Number.isSafeInteger(Math.floor(value)),
);
export const anyFields = checked((value): value is Fields => isPlainObject(value));
export const anyList = checked((value): value is unknown[] => Array.isArray(value));

export const oneOf = <Value>(values: readonly Value[]) =>
  checked((value): value is Value => values.some((allowed) => allowed === value));

/** Has a refusal name what does not fit, with all that it lies in: the kind of action, the field, the place in a list. */
export function within<Value>(name: string | number, read: () => Value) {
  try {
    return read();
  } catch (error) {
    if (isAppError(error)) error.message = `${name}: ${error.message}`;
    throw error;
  }
}

export const listOf =
  <Item>(parse: Parser<Item>): Parser<Item[]> =>
  (value) =>
    anyList(value).map((item, index) => within(index, () => parse(item)));

/** Null counts as absent. */
export const optional =
  <Value>(parse: Parser<Value>): Parser<Value | undefined> =>
  (value) =>
    value === undefined || value === null ? undefined : parse(value);

/** May be absent, and null is a value. */
export const clearable =
  <Value>(parse: Parser<Value>): Parser<Value | null | undefined> =>
  (value) =>
    value === null ? null : optional(parse)(value);

/** For what is not worth a refusal: a bad value counts as absent. */
export const lenient =
  <Value>(parse: Parser<Value>): Parser<Value | undefined> =>
  (value) => {
    try {
      return optional(parse)(value);
    } catch {
      return undefined;
    }
  };

/** Keeps only the named fields, so that nothing unchecked is stored or passed on. */
export const record =
  <Shape extends Fields>(parsers: { [Key in keyof Shape]: Parser<Shape[Key]> }): Parser<Shape> =>
  (value) => {
    const fields = anyFields(value);
    const entries = Object.entries<Parser<unknown>>(parsers).map(([key, parse]) => [
      key,
      within(key, () => parse(fields[key])),
    ]);
    return Object.fromEntries(entries.filter(([, parsed]) => parsed !== undefined));
  };
