import { sumBy } from 'es-toolkit';
import { MAX_IDS_PER_REQUEST } from '#common/api/elementsApi.ts';
import { badRequest } from './refusals.ts';

/** Of any text but the contents of boards, in characters: what is stored is read again and again. */
export const MAX_TEXT_LENGTH = 10_000;

/** Of all entries of a list, in characters: as much as fits into the headers of a request. */
const MAX_LIST_LENGTH = 256 * 1024;

/** A query or a body, unchecked. */
export type Fields = Record<string, unknown>;

export const readFields = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {};

export function readText(fields: Fields, key: string): string | undefined {
  const value = fields[key] ?? undefined;
  if (value !== undefined && typeof value !== 'string') throw badRequest(`"${key}" must be a text.`);
  if (value && value.length > MAX_TEXT_LENGTH) throw badRequest(`"${key}" is too long.`);
  return value;
}

export function readNumber(fields: Fields, key: string): number | undefined {
  const value = fields[key] ?? '';
  if (value === '') return undefined;
  const number = typeof value === 'string' ? Number(value) : value;
  if (typeof number !== 'number' || !Number.isFinite(number)) throw badRequest(`"${key}" must be a number.`);
  return number;
}

export function readCount(fields: Fields, key: string) {
  const count = readNumber(fields, key);
  if (count === undefined || (Number.isSafeInteger(count) && count >= 0)) return count;
  throw badRequest(`"${key}" must be a whole number, 0 or more.`);
}

export const readFlag = (fields: Fields, key: string) => fields[key] === true || fields[key] === 'true';

/** Takes a comma-joined text, a list, a repeated key and `key[]`. Each entry comes once. */
export function readList(fields: Fields, key: string): string[] {
  const texts = [fields[key], fields[`${key}[]`]].flat().filter((value) => typeof value === 'string');
  if (sumBy(texts, (text) => text.length + 1) > MAX_LIST_LENGTH) throw badRequest(`"${key}" holds too much.`);
  const entries = texts.flatMap((text) => text.split(',')).map((entry) => entry.trim());
  if (entries.some((entry) => entry.length > MAX_TEXT_LENGTH)) throw badRequest(`"${key}" holds too long a text.`);
  return [...new Set(entries.filter(Boolean))];
}

export function readIds(fields: Fields, key = 'ids') {
  const ids = readList(fields, key);
  if (ids.length > MAX_IDS_PER_REQUEST)
    throw badRequest(`At most ${MAX_IDS_PER_REQUEST} ids can be asked for at once.`);
  return ids;
}
