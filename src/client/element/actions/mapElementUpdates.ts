/*
 * Rewrites the element updates inside an action and hands other actions back as the same object.
 * `change` runs once per update, and the results go into copies, so the action passed in is left
 * untouched.
 */
import type { AppAction } from '#common/actions/actionTypes.ts';
import { type BatchAction, isBatchAction } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementUpdate, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';

type Mapped = AppAction | BatchAction | ElementUpdateAction;

/** The action with every update of an element in it replaced, in a batch too. */
export function mapElementUpdates(action: AppAction, change: (update: ElementUpdate) => ElementUpdate): Mapped {
  // The recursion also reaches batches that lie inside batches.
  if (isBatchAction(action)) {
    return { ...action, payload: action.payload.map((member) => mapElementUpdates(member, change)) };
  }
  return isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)
    ? { ...action, updates: action.updates.map(change) }
    : action;
}
