import { compact, minBy, partition, upperFirst } from 'es-toolkit';
import {
  getFamilyName,
  getFullName,
  getGivenName,
  getUserEmail,
  type MaybeUser,
} from '#common/users/utils/userPropertyUtils.ts';
import { countOccurrences } from '#common/utils/collectionUtils.ts';
import { fold } from '#common/utils/foldText.ts';
import { splitLetters, UNSPACED_CHARACTER } from '#common/utils/stringUtil.ts';

export const PUNCTUATION_REGEX = /^[,.:;'"?!]$/;

/** An "@" that begins a word, and what has been typed after it. A Japanese keyboard types a wide one. */
export const MENTION_SEARCH_REGEX = new RegExp(`(?<=^|\\s|${UNSPACED_CHARACTER})[@＠]([^@＠\\s]*)$`, 'u');

/** The shortest comes first: "Ann", "Ann L", "Ann Lee". */
export function getNameAbbreviations(user: MaybeUser): string[] {
  const [first, family] = [getGivenName(user), getFamilyName(user)].map((part) => upperFirst(part?.trim() ?? ''));
  if (!first) return [];
  const [initial] = splitLetters(family);
  return compact([first, initial && `${first} ${initial}`, family !== initial && family && `${first} ${family}`]);
}

/** The shortest of the user's names that is as rare among everybody's as any of them. */
export const getMentionName = (user: MaybeUser, possibleNames: readonly string[]) =>
  minBy(getNameAbbreviations(user), (name) => countOccurrences(name, possibleNames)) ?? getUserEmail(user) ?? '';

/** Finds a user by the start of a word of the name, or of the address; case and accents do not count. */
export const matchesMentionQuery = (user: MaybeUser, query: string) =>
  fold(` ${getFullName(user) ?? ''} ${getUserEmail(user) ?? ''}`).includes(fold(` ${query}`));

/** Those whose first name the query begins come before those whom it finds by another word. */
export const putCalledFirst = <Person extends { user: MaybeUser }>(people: Person[], query: string): Person[] =>
  partition(people, ({ user }) => fold(getFullName(user) ?? '').startsWith(fold(query))).flat();
