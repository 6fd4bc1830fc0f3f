/*
 * Turns the list of notifications into activity entries by id. `listChanges` splits each
 * notification into changes, and `buildElementActivityMap` drops those already seen, merges the
 * rest by id and counts new items per board. The board counts are added after the loop, when each
 * board's own entry is complete.
 */
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { ElementChangeMessage } from '#common/notifications/notificationConstants.ts';
import { getNotificationKind } from '#common/notifications/notificationKinds.ts';
import type { ElementChangeEntry, Notification } from '#common/notifications/notificationModel.ts';
import type { NavigationHistoryState } from '../../user/navigationHistory/navigationHistoryReducer.ts';
import {
  ELEMENT_ACTIVITY_TYPES,
  type ElementActivityMap,
  type ElementActivityType,
  type ElementActivityEntry as Entry,
} from './elementActivityTypes.ts';
import { combineBoardActivity, mergeElementActivityEntries } from './elementActivityUtils.ts';

const { SHARE, ADD, UPDATE, CHANGE } = ELEMENT_ACTIVITY_TYPES;

/**
 * `seenTime` is missing while the change is unseen. `isOfBoard` keeps a change out of the count of
 * the board it lies on.
 */
type Change = { id: string; entry: Entry; seenTime?: number; isOfBoard?: boolean };

/**
 * A known `actorId` replaces the actors of the whole notification, so that a change names the one
 * who made it.
 */
const toEntry = ({ _id, timestamp, actorIds = [] }: Notification, type: ElementActivityType, actorId?: string) => ({
  type,
  timestamp,
  actorIds: actorId ? [actorId] : actorIds,
  notificationIds: [_id],
});

function listChanges(notification: Notification): Change[] {
  const { elementId, details, viewedTimestamp, shareActorId, isReply } = notification;
  // Kinds of notification that leave no mark end here.
  const type = getNotificationKind(notification)?.marks;
  if (!type) return [];
  if (type === SHARE) {
    const entry = toEntry(notification, SHARE, shareActorId);
    return [{ id: elementId, entry, seenTime: viewedTimestamp, isOfBoard: true }];
  }

  // Creation turns an UPDATE into an ADD, but a mention in a new element remains a mention.
  const getType = ({ message }: ElementChangeEntry) =>
    type === UPDATE && message === ElementChangeMessage.CREATED ? ADD : type;

  const ofElements = Object.entries(details?.elementChanges ?? {})
    .filter(([, { message }]) => message !== ElementChangeMessage.VIEWED)
    .map(([id, change]) => ({
      id,
      entry: toEntry(notification, getType(change), change.modifiedBy),
      seenTime: change.seen ?? viewedTimestamp,
      isOfBoard: isBoard(change.elementType),
    }));
  const ofComments = Object.entries(details?.commentChanges ?? {}).map(([id, { seen }]) => ({
    id,
    entry: { ...toEntry(notification, type), isReply },
    seenTime: seen ?? viewedTimestamp,
  }));
  return [...ofElements, ...ofComments];
}

/** A board that is new stays "new", whatever has happened in it. */
function addContentsToBoard(own: Entry | undefined, contents: Entry) {
  // The merge keeps the type ADD or SHARE and takes over the notification ids of the contents, so
  // no number is shown.
  if (own?.type === ADD || own?.type === SHARE) return mergeElementActivityEntries(own, contents);
  // The board's own news counts as one more: 2 changed elements and an UPDATE of the board make 3.
  return own ? combineBoardActivity(contents, own) : contents;
}

/**
 * An entry for each element and comment with news, and for each board the number of those on it.
 * What has been seen on the current board keeps its mark until the user leaves, to be looked into.
 */
export function buildElementActivityMap(
  notifications: readonly Notification[],
  viewedBoards: NavigationHistoryState,
  currentBoardId: string | null | undefined,
): ElementActivityMap {
  // With no recorded visit no time is late enough, so just what is unseen gets a mark.
  const arrivalTime = viewedBoards.get(currentBoardId ?? '') ?? Number.POSITIVE_INFINITY;
  const activity: ElementActivityMap = {};
  const contents: ElementActivityMap = {};
  const countedIds = new Set<string>();

  for (const notification of notifications) {
    const boardId = notification.elementId;
    for (const { id, entry, seenTime, isOfBoard } of listChanges(notification)) {
      // The board's own entry is excepted from the visit rule and loses its mark as soon as it is
      // seen.
      const isShown = !seenTime || (boardId === currentBoardId && id !== boardId && seenTime >= arrivalTime);
      if (!isShown) continue;

      const earlier = activity[id];
      activity[id] = earlier ? mergeElementActivityEntries(earlier, entry) : entry;

      // A board's own entry reaches the boards above it by itself.
      if (seenTime || isOfBoard || countedIds.has(id)) continue;
      // The set spans all notifications, so an element named in several of them is counted once,
      // on the board of the first unseen one.
      countedIds.add(id);
      // The type is forced to CHANGE so that a single new note gives its board the number 1; as an
      // ADD it would make the board itself look new.
      contents[boardId] = combineBoardActivity(contents[boardId], { ...entry, type: CHANGE });
    }
  }

  for (const [id, entry] of Object.entries(contents)) activity[id] = addContentsToBoard(activity[id], entry);
  return activity;
}
