/*
 * Decides whether a change to an element is meaningful, and whether it touches the element's place
 * or access rights. The action's type picks the route: moves are compared by location, updates by
 * the keys they change, and some types count whatever they carry. The caller passes the single
 * move to be judged beside its action.
 */
import { getX, getY } from '../../maths/geometry/dimensionUtil.ts';
import {
  INBOX_MOVE_THRESHOLD,
  MEANINGFUL_CHANGE_KEYS,
  MOVE_DISTANCE_SQUARED_THRESHOLD,
} from '../../notifications/notificationConstants.ts';
import type { ElementMove } from '../elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_UPDATE,
  ELEMENT_UPDATE_ACL,
} from '../elementConstants.ts';
import { isLocationInList } from './elementLocationUtils.ts';

type Change = { type: string; silent?: boolean; updates?: readonly { changes?: object }[] };

export const isMoveLocationSectionChange = (move?: ElementMove) =>
  !!move?.from &&
  !!move.location &&
  (move.from.parentId !== move.location.parentId || move.from.section !== move.location.section);

export function isMoveMeaningful(move?: ElementMove): boolean {
  if (!move?.from) return false;
  if (isMoveLocationSectionChange(move)) return true;

  const to = move.location.position;
  // A missing old position is replaced by the new one, so the comparison sees no distance at all.
  const from = move.from.position ?? to;
  if (isLocationInList(move.location)) {
    // A place whose index has been turned into a score carries only that.
    if (to?.index === undefined || from?.index === undefined) return to?.score !== from?.score;
    return Math.abs(to.index - from.index) >= INBOX_MOVE_THRESHOLD;
  }
  // Both sides stay squared, so no root is needed: 3 across and 4 down give 25.
  return (getX(to) - getX(from)) ** 2 + (getY(to) - getY(from)) ** 2 >= MOVE_DISTANCE_SQUARED_THRESHOLD;
}

/**
 * A key counts by being present, even when its new value is undefined.
 */
export const isUpdateMeaningful = ({ updates = [] }: Pick<Change, 'updates'>) =>
  updates.some(({ changes = {} }) => MEANINGFUL_CHANGE_KEYS.some((key) => key in changes));

/** A move action is judged entry by entry. */
export function isChangeMeaningful(action: Change, move?: ElementMove): boolean {
  // Silence outranks the type, so a silent create is not meaningful either.
  if (action.silent) return false;
  switch (action.type) {
    case ELEMENT_CREATE:
    case ELEMENT_UPDATE_ACL:
    case ELEMENT_DIFF_UPDATE:
      return true;
    case ELEMENT_MOVE_MULTI:
      return isMoveMeaningful(move);
    case ELEMENT_UPDATE:
      return isUpdateMeaningful(action);
    default:
      return false;
  }
}

export const isLocationSectionChange = (action: Change, move?: ElementMove) =>
  action.type === ELEMENT_CREATE || (action.type === ELEMENT_MOVE_MULTI && isMoveLocationSectionChange(move));

export const isAclChange = (action: Change) => action.type === ELEMENT_UPDATE_ACL;
