import { groupBy, isEqual } from 'es-toolkit';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isMoveMeaningful } from '#common/elements/utils/elementMetadataUtil.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import {
  ElementChangeMessage,
  MEANINGFUL_CHANGE_KEYS,
  NotificationType,
} from '#common/notifications/notificationConstants.ts';
import type { ElementChangeEntry } from '#common/notifications/notificationModel.ts';
import type { Stores } from '../../serviceContext.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { Activity } from './activity.ts';
import { getChangeMessage, getFollowerIds, getPresentBoardId } from './drafts.ts';
import type { Draft } from './notify.ts';

/** What one person has done to one element. */
type Change = {
  type: NotificationType;
  boardId: string;
  elementId: string;
  elementType: ElementType;
  message: ElementChangeMessage;
  actorId: string;
};

const NEWSWORTHY_KEYS = [...MEANINGFUL_CHANGE_KEYS, 'isComplete'] as const;
const TASK_TYPES: ElementType[] = [ElementType.TASK_TYPE, ElementType.TASK_LIST_TYPE];

const isMoved = ({ _id: id, location: from }: StoredElement, { location }: StoredElement) =>
  !!location && isMoveMeaningful({ id, location, from });

const isNews = (before: StoredElement | undefined, after: StoredElement) =>
  !isCommentThread(after) &&
  (!before ||
    isMoved(before, after) ||
    NEWSWORTHY_KEYS.some((key) => !isEqual(getContentField(before, key), getContentField(after, key))));

/** Answers nothing when the activity is no news for those who follow the board. */
export function findChange(stores: Stores, activity: Activity): Change | undefined {
  if (activity.kind !== 'EDIT' || activity.isSilent || !isNews(activity.before, activity.element)) return undefined;
  const { before, element, actorId } = activity;
  const { _id: elementId, elementType } = element;
  const boardId = getPresentBoardId(stores, elementId);
  if (!boardId) return undefined;

  const type = TASK_TYPES.includes(elementType) ? NotificationType.BOARD_TASKS_UPDATE : NotificationType.BOARD_UPDATE;
  return { type, boardId, elementId, elementType, message: getChangeMessage(before), actorId };
}

const isAddition = ({ message }: Change) => message === ElementChangeMessage.CREATED;

/** Nobody is told of their own changes, nor of those to what somebody else has just added. */
function draftNews(changes: readonly Change[]) {
  const additions = groupBy(changes.filter(isAddition), ({ elementId }) => elementId);
  const entries = changes.map(({ elementType, message, actorId }) => ({ elementType, message, modifiedBy: actorId }));

  return (userId: string): Draft | undefined => {
    const isOfOthers = ({ actorId }: Change) => actorId !== userId;
    const elementChanges: Record<string, ElementChangeEntry> = {};
    const actorIds = new Set<string>();
    // A crowd makes thousands of changes, and each of them hears of all others.
    for (const [index, change] of changes.entries()) {
      const { elementId, actorId } = change;
      if (!isOfOthers(change) || (!isAddition(change) && additions[elementId]?.some(isOfOthers))) continue;
      elementChanges[elementId] = entries[index];
      actorIds.delete(actorId);
      actorIds.add(actorId);
    }
    if (actorIds.size === 0) return undefined;
    const [{ type, boardId }] = changes;
    return { type, userId, elementId: boardId, actorIds: [...actorIds].reverse(), details: { elementChanges } };
  };
}

/** Collects the changes on each board, so that its followers hear of them together. */
export function createBoardNews() {
  const changesByBoard = new Map<string, Map<string, Change>>();

  return {
    add(change: Change) {
      const { type, boardId, elementId, actorId } = change;
      const key = `${type} ${boardId}`;
      const changes = changesByBoard.get(key) ?? new Map<string, Change>();
      changesByBoard.set(key, changes);
      // The newest change comes last, but what somebody has created still counts as created.
      const changeKey = `${elementId} ${actorId}`;
      const { message } = changes.get(changeKey) ?? change;
      changes.delete(changeKey);
      changes.set(changeKey, { ...change, message });
    },

    /** A draft for each follower of each board, to be written when its turn comes. */
    take(stores: Stores): (() => Draft | undefined)[] {
      const boards = [...changesByBoard.values()].map((changes) => [...changes.values()]);
      changesByBoard.clear();
      return boards.flatMap((changes) => {
        const draftFor = draftNews(changes);
        return getFollowerIds(stores, changes[0].boardId).map((userId) => () => draftFor(userId));
      });
    },
  };
}
