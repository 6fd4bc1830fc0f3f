import { sumBy } from 'es-toolkit';
import { getListKey as getElementListKey } from '../elements/elementActionKinds.ts';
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

/** In characters. On a line that keeps breaking, each part that gets through is one that need not be sent again. */
const MAX_PART_LENGTH = 32_000;

/** Where an action that edits no elements keeps what it does, if that is more than one thing. */
const LIST_KEYS = new Map<string, string>([
  [BATCH_ACTION_TYPE, 'payload'],
  [ELEMENTS_SELECTED, 'ids'],
  [ELEMENTS_DESELECTED, 'ids'],
  [ELEMENTS_FORCE_REMOTE_DESELECT, 'ids'],
  [NOTIFICATIONS_REMOVE, 'notificationIds'],
]);

const getListKey = (action: Action) => LIST_KEYS.get(action.type) ?? getElementListKey(action) ?? '';

function getList(action: Action): unknown[] {
  const list: unknown = action[getListKey(action) as keyof Action];
  return Array.isArray(list) ? list : [];
}

/** How many single changes an action stands for. The service asks for unchecked ones too. */
export function getActionSize(action: unknown): number {
  if (typeof action !== 'object' || action === null) return 1;
  const list = getList(action as Action);
  if ((action as Action).type !== BATCH_ACTION_TYPE) return Math.max(1, list.length);
  return Math.max(1, sumBy(list, getActionSize));
}

const getLength = (value: unknown) => JSON.stringify(value).length;

/** One change cannot be split, however long it is. */
const isSmallEnough = (action: Action) =>
  getActionSize(action) === 1 || (getActionSize(action) <= MAX_ACTION_SIZE && getLength(action) <= MAX_PART_LENGTH);

/** The same changes in actions that are small enough for the service and for a weak line, in order. */
export function splitAction<Whole extends Action>(action: Whole): Whole[] {
  if (isSmallEnough(action)) return [action];
  const isBatch = action.type === BATCH_ACTION_TYPE;
  const entries = isBatch ? getList(action).flatMap((member) => splitAction(member as Action)) : getList(action);

  const parts: unknown[][] = [];
  let [room, lengthLeft] = [0, 0];
  for (const entry of entries) {
    const [size, length] = [isBatch ? getActionSize(entry) : 1, getLength(entry)];
    if (size > room || length > lengthLeft) {
      parts.push([]);
      [room, lengthLeft] = [MAX_ACTION_SIZE, MAX_PART_LENGTH];
    }
    parts.at(-1)?.push(entry);
    room -= size;
    lengthLeft -= length;
  }
  return parts.map((part) => ({ ...action, [getListKey(action)]: part }));
}
