/*
 * Turns the element changes of a notification into words. The changes are first counted by kind
 * and element type, and both the sentence and the list of types are derived from those groups, so
 * they agree on what was changed. New boards are read from the entries themselves, since the
 * counts no longer hold ids or titles.
 */
import { uniq } from 'es-toolkit';
import type { ElementType } from '../elements/elementTypes.ts';
import { describeElementCount } from '../elements/utils/describeElementCount.ts';
import { formatNameList } from '../utils/stringUtil.ts';
import { ElementChangeMessage } from './notificationConstants.ts';
import type { Notification } from './notificationModel.ts';
import { parseChangedElementTypes } from './notificationUtils.ts';

type WithNotification = { notification: Notification };

/** The changes by kind and element type, each with a text such as "Added 2 notes". */
export function getElementChangeGroups({ notification }: WithNotification) {
  const { created, updated } = parseChangedElementTypes(Object.values(notification.details?.elementChanges ?? {}));
  const toGroups = (changeType: ElementChangeMessage, verb: string, counts: Record<string, number>) =>
    Object.entries(counts).map(([type, count]) => {
      const elementType = type as ElementType;
      return { changeType, elementType, text: `${verb} ${describeElementCount(elementType, count)}` };
    });
  // Added groups come before edited ones, and the sentence below keeps this order.
  return [
    ...toGroups(ElementChangeMessage.CREATED, 'Added', created),
    ...toGroups(ElementChangeMessage.UPDATED, 'Edited', updated),
  ];
}

/**
 * A type that was both added and edited has two groups but is listed once.
 */
export const getNotificationElementChangeElementTypes = ({ notification }: WithNotification) =>
  uniq(getElementChangeGroups({ notification }).map(({ elementType }) => elementType));

/** Gives a text such as "added 2 notes and edited 1 note". */
export const describeNotificationChanges = ({ notification }: WithNotification) =>
  formatNameList(getElementChangeGroups({ notification }).map(({ text }) => text.toLowerCase()));

/**
 * Only an undefined title rules a created element out; an empty one still passes.
 */
export const getNotificationNewBoards = ({ notification }: WithNotification) =>
  Object.entries(notification.details?.elementChanges ?? {}).flatMap(([id, { message, title }]) =>
    message === ElementChangeMessage.CREATED && title !== undefined ? { id, title } : [],
  );
