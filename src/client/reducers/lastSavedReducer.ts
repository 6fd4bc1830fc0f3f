import type { AppAction } from '#common/actions/actionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';

/** Sets the time of the last save although no change is sent. */
export const FAKE_SAVE = 'FAKE_SAVE';

const SAVING_ACTION_TYPES = new Set([
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_SET_TYPE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_UPDATE,
  ELEMENT_DIFF_UPDATE,
]);

export type LastSavedState = number | null;

export function lastSavedReducer(
  state: LastSavedState = null,
  action: AppAction & { timestamp?: number },
): LastSavedState {
  const isSave = action.type === FAKE_SAVE || (action.sync && SAVING_ACTION_TYPES.has(action.type));
  return isSave ? (action.timestamp ?? state) : state;
}
