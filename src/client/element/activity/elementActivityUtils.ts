/*
 * Joins activity entries in two ways. The merge functions make one entry out of several on the
 * same element or thread and pick a type for it, while `combineBoardActivity` counts entries for a
 * board. `buildHierarchicalActivityMap` uses the latter to carry each board's entry to the boards
 * above it.
 */
import { union } from 'es-toolkit';
import { simpleDepthFirstTraversal } from '#common/dataStructures/graphUtils.ts';
import type { BoardHierarchies } from '../board/hierarchy/boardHierarchyGraphUtil.ts';
import {
  ELEMENT_ACTIVITY_TYPES,
  type ElementActivityMap,
  type ElementActivityEntry as Entry,
} from './elementActivityTypes.ts';

const { SHARE, MENTION, ADD, COMPLETE, UPDATE, CHANGE, COMMENT } = ELEMENT_ACTIVITY_TYPES;

/**
 * An entry without a count, or with 0, stands for one change.
 */
export const getChangeCount = (entry: Entry) => entry.changeCount || 1;

const joinEntries = (first: Entry, second: Entry) => ({
  actorIds: union(first.actorIds, second.actorIds),
  timestamp: Math.max(first.timestamp, second.timestamp),
  notificationIds: [...first.notificationIds, ...second.notificationIds],
});

/** The activity that says more than "updated", if either does. */
const getActivityEntryToReturn = (first: Entry, second: Entry) =>
  [SHARE, MENTION, ADD, COMPLETE].flatMap((type) => [second, first].filter((entry) => entry.type === type))[0];

/**
 * If a type stands out, that entry keeps its own actors and takes the notification ids of both. Of
 * two entries with the same such type, the second wins.
 */
export function mergeElementActivityEntries(first: Entry, second: Entry | undefined): Entry {
  if (!second) return first;
  const joined = joinEntries(first, second);
  const chosen = getActivityEntryToReturn(first, second);
  return chosen
    ? { ...chosen, notificationIds: joined.notificationIds }
    : { ...joined, type: UPDATE, isElementChange: true };
}

/**
 * Over a whole thread `isReply` holds only if it holds for every entry.
 */
export const mergeCommentActivityEntries = (first: Entry, second: Entry): Entry => ({
  ...joinEntries(first, second),
  type: COMMENT,
  isReply: Boolean(first.isReply && second.isReply),
});

/** An entry that is alone under a board keeps its type. */
export function combineBoardActivity(sum: Entry | undefined, entry: Entry): Entry {
  // Several shared boards below one board remain a SHARE with a count of 1.
  if (sum?.type === SHARE && entry.type === SHARE) return sum;
  // A CHANGE brings its own count and other types bring 1, so a SHARE followed by a CHANGE of 3
  // gives a CHANGE of 4.
  return {
    type: sum ? CHANGE : entry.type,
    changeCount: (sum?.changeCount ?? 0) + (entry.type === CHANGE ? getChangeCount(entry) : 1),
    timestamp: Math.max(sum?.timestamp ?? 0, entry.timestamp),
    actorIds: [...(sum?.actorIds ?? []), ...entry.actorIds],
    notificationIds: [...(sum?.notificationIds ?? []), ...entry.notificationIds],
  };
}

/** For each board, the activity on it and on all boards below it, those behind its aliases included. */
export function buildHierarchicalActivityMap(boardActivity: ElementActivityMap, parentGraph: BoardHierarchies) {
  const sums: ElementActivityMap = {};
  for (const [boardId, entry] of Object.entries(boardActivity)) {
    // Elements and comments are not in the parent graph and drop out here; their news is already
    // in the entry of their board. A top board has an empty list of parents and passes.
    if (!parentGraph[boardId]) continue;
    for (const id of simpleDepthFirstTraversal(parentGraph, boardId)) sums[id] = combineBoardActivity(sums[id], entry);
  }
  return sums;
}
