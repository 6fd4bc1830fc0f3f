import { sumBy } from 'es-toolkit';
import { ELEMENT_DUPLICATE_CONTENTS, ELEMENT_MOVE_MULTI, ELEMENT_UPDATE } from '../elements/elementConstants.ts';
import { ELEMENTS_RESET_SCORES } from '../elements/elementsConstants.ts';
import {
  ELEMENTS_DESELECTED,
  ELEMENTS_FORCE_REMOTE_DESELECT,
  ELEMENTS_SELECTED,
} from '../elements/selectionConstants.ts';
import { NOTIFICATIONS_REMOVE } from '../notifications/notificationConstants.ts';
import type { Action } from './actionTypes.ts';
import { BATCH_ACTION_TYPE } from './batchActions.ts';

/** The service works on one action at a time, and while it does so nobody else is answered. */
export const MAX_ACTION_SIZE = 500;

/** Where an action keeps what it does, if that is more than one thing. */
const LIST_KEYS = new Map<string, string>([
  [BATCH_ACTION_TYPE, 'payload'],
  [ELEMENT_UPDATE, 'updates'],
  [ELEMENT_MOVE_MULTI, 'moves'],
  [ELEMENT_DUPLICATE_CONTENTS, 'elements'],
  [ELEMENTS_RESET_SCORES, 'scores'],
  [ELEMENTS_SELECTED, 'ids'],
  [ELEMENTS_DESELECTED, 'ids'],
  [ELEMENTS_FORCE_REMOTE_DESELECT, 'ids'],
  [NOTIFICATIONS_REMOVE, 'notificationIds'],
]);

function getList(action: Action): unknown[] {
  const list: unknown = action[LIST_KEYS.get(action.type) as keyof Action];
  return Array.isArray(list) ? list : [];
}

/** How many single changes an action stands for. The service asks for unchecked ones too. */
export function getActionSize(action: unknown): number {
  if (typeof action !== 'object' || action === null) return 1;
  const list = getList(action as Action);
  if ((action as Action).type !== BATCH_ACTION_TYPE) return Math.max(1, list.length);
  return Math.max(1, sumBy(list, getActionSize));
}

/** The same changes in actions that are small enough for the service, in order. */
export function splitAction<Whole extends Action>(action: Whole): Whole[] {
  if (getActionSize(action) <= MAX_ACTION_SIZE) return [action];
  const isBatch = action.type === BATCH_ACTION_TYPE;
  const entries = isBatch ? getList(action).flatMap((member) => splitAction(member as Action)) : getList(action);

  const parts: unknown[][] = [];
  let room = 0;
  for (const entry of entries) {
    const size = isBatch ? getActionSize(entry) : 1;
    if (size > room) {
      parts.push([]);
      room = MAX_ACTION_SIZE;
    }
    parts.at(-1)?.push(entry);
    room -= size;
  }
  return parts.map((part) => ({ ...action, [LIST_KEYS.get(action.type) ?? '']: part }));
}
