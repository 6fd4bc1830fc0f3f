/*
 * Counts element changes and puts the counts and the people behind them into words. Change entries
 * are first reduced to a summary of created and updated counts by element type, from which the
 * totals and messages are made. The people and the changed children are read from the entries
 * instead, because a summary no longer holds them.
 */
import { countBy, sum, uniq } from 'es-toolkit';
import { convertElementCountMapForRender, type ElementCountMap } from '../elements/elementCountsUtils.ts';
import { getElementDisplayName } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { describeElementCount } from '../elements/utils/describeElementCount.ts';
import { getFullName, type MaybeUser } from '../users/utils/userPropertyUtils.ts';
import { formatNameList, pluralise } from '../utils/stringUtil.ts';
import { ElementChangeMessage } from './notificationConstants.ts';
import type { ElementChangeEntry } from './notificationModel.ts';

type ChangeSummary = { created?: ElementCountMap; updated?: ElementCountMap };
type UsersById = Record<string, MaybeUser>;

/**
 * Sorting by key gives the same wording whatever order the counts were collected in.
 */
const toSortedEntries = (counts: ElementCountMap) => Object.entries(counts).sort(([a], [b]) => (a < b ? -1 : 1));

/** Gives a text such as "1 board and 2 notes". */
export const describeElementTypes = (counts: ElementCountMap) =>
  formatNameList(
    toSortedEntries(counts).flatMap(([type, count]) =>
      count > 0 && getElementDisplayName(type as ElementType) ? describeElementCount(type as ElementType, count) : [],
    ),
  );

/** Describes counts by words, not by element types: "2 comments". */
export const describeContentCounts = (counts: ElementCountMap) =>
  formatNameList(toSortedEntries(counts).map(([word, count]) => `${count} ${pluralise(word.toLowerCase(), count)}`));

/** The changes of each kind by element type, in which a reader finds aliases among the boards. */
export function parseChangedElementTypes(changes: readonly ElementChangeEntry[]) {
  const count = (message: ElementChangeMessage) => {
    // An entry of another kind or without an element type ends up as an empty list, which
    // `flatMap` drops.
    const types = changes.flatMap((change) => (change.message === message && change.elementType) || []);
    // The conversion adds aliases to the boards: one created board and one created alias give a
    // count of 2 boards. Callers get an empty object rather than nothing, so they can list the
    // entries without a check.
    return convertElementCountMapForRender(countBy(types, (type) => type)) ?? {};
  };
  return { created: count(ElementChangeMessage.CREATED), updated: count(ElementChangeMessage.UPDATED) };
}

/**
 * A missing side of the summary counts as zero.
 */
export const getTotalChangeCount = ({ created = {}, updated = {} }: ChangeSummary) =>
  sum([...Object.values(created), ...Object.values(updated)]);

const countNouns = (count: number, noun: string) => `${count} ${pluralise(noun, count)}`;

type ChangeCounts = { commentChangesCount: number; otherChangesCount: number };

/** The message follows a name: " made 3 changes and added 1 comment". */
export const buildChangesMessage = ({ commentChangesCount, otherChangesCount }: ChangeCounts) =>
  ` ${formatNameList([
    ...(otherChangesCount > 0 ? [`made ${countNouns(otherChangesCount, 'change')}`] : []),
    ...(commentChangesCount > 0 ? [`added ${countNouns(commentChangesCount, 'comment')}`] : []),
  ])}`;

export function getChangesMessageFromSummary(summary: ChangeSummary) {
  // Only created threads count as comments; an edited thread stays among the other changes. With 2
  // boards and 1 thread created and 1 card updated, the total is 4, of which 1 is a comment and 3
  // are other changes.
  const commentChangesCount = summary.created?.[ElementType.COMMENT_THREAD_TYPE] ?? 0;
  return buildChangesMessage({
    commentChangesCount,
    otherChangesCount: getTotalChangeCount(summary) - commentChangesCount,
  });
}

/**
 * Comment threads are included in this number, unlike in the message above, which tells them
 * separately.
 */
export const describeChangedElements = (summary: ChangeSummary) =>
  `made ${countNouns(getTotalChangeCount(summary), 'change')}`;

/**
 * People come in the order of their first change, once each. An id that is not in `users` leaves
 * undefined in the list, so a caller has to allow for gaps.
 */
export const parseChangingUsers = (changes: readonly ElementChangeEntry[], users: UsersById) =>
  uniq(changes.flatMap(({ modifiedBy }) => modifiedBy ?? [])).map((id) => users[id]);

/**
 * Gaps are removed before the names are joined, so a person who is not loaded goes unmentioned.
 */
export const describeChangingUsers = (changes: readonly ElementChangeEntry[], users: UsersById) =>
  formatNameList(parseChangingUsers(changes, users).flatMap((user) => (user ? (getFullName(user) ?? '') : [])));

/**
 * Goes one level down and does not look for children of children. A child that stands under two
 * entries appears twice.
 */
export const getAllModifiedChildren = (changes: readonly ElementChangeEntry[]) =>
  changes.flatMap(({ children = [] }) => children);

/**
 * Entries that were merely viewed are taken out with their children. An entry without a message is
 * kept.
 */
export const getAllChangedElements = (changes: readonly ElementChangeEntry[]) =>
  getAllModifiedChildren(changes.filter(({ message }) => message !== ElementChangeMessage.VIEWED));
