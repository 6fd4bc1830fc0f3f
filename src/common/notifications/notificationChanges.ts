import { compact, uniq } from 'es-toolkit';
import { ElementType } from '../elements/elementTypes.ts';
import { describeElementCount } from '../elements/utils/describeElementCount.ts';
import { ElementChangeMessage } from './notificationConstants.ts';
import type { Notification } from './notificationModel.ts';

const VERBS = [
  [ElementChangeMessage.CREATED, 'Added'],
  [ElementChangeMessage.UPDATED, 'Edited'],
] as const;

/** To a reader an alias is a board. */
const getShownType = (type?: ElementType) => (type === ElementType.ALIAS_TYPE ? ElementType.BOARD_TYPE : type);

/** The changes by verb and type, each with a text such as "Added 2 notes". */
export function getChangeGroups({ details }: Notification) {
  const changes = Object.values(details?.elementChanges ?? {});
  return VERBS.flatMap(([message, verb]) => {
    const types = compact(changes.map((change) => change.message === message && getShownType(change.elementType)));
    return uniq(types).map((elementType) => {
      const count = types.filter((type) => type === elementType).length;
      return { message, elementType, text: `${verb} ${describeElementCount(elementType, count)}` };
    });
  });
}

/** The type of the changed elements, if they are all of one. */
export function getSingleChangedType(notification: Notification) {
  const types = uniq(getChangeGroups(notification).map(({ elementType }) => elementType));
  return types.length === 1 ? types[0] : undefined;
}

export const getNewBoards = ({ details }: Notification) =>
  Object.entries(details?.elementChanges ?? {}).flatMap(([id, { message, title }]) =>
    message === ElementChangeMessage.CREATED && title !== undefined ? { id, title } : [],
  );
