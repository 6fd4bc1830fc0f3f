import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELEMENT_CHANGE_TYPES } from '#common/elements/elementConstants.ts';

/** Sets the time of the last save although no change is sent. */
export const FAKE_SAVE = 'FAKE_SAVE';

type LastSavedState = number | null;

export function lastSavedReducer(
  state: LastSavedState = null,
  action: AppAction & { timestamp?: number },
): LastSavedState {
  const isSave = action.type === FAKE_SAVE || (action.sync && ELEMENT_CHANGE_TYPES.has(action.type));
  return isSave ? (action.timestamp ?? state) : state;
}
