import { Map } from 'immutable';
import type { Action, ActionFlags } from '#common/actions/actionTypes.ts';
import {
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ElementMoveOperation,
} from '#common/elements/elementConstants.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import type { NavigationState } from '../../routing/locationUtils.ts';
import { LOCATION_CHANGE } from '../../routing/routingConstants.ts';
import { DRAG_START } from '../../utils/dnd/draggingConstants.ts';
import type { PopupAction } from './popupActions.ts';
import { type ActivePopups, POPUP_CLOSE, POPUP_OPEN, POPUP_TOGGLE, PopupId } from './popupConstants.ts';

const CLOSE_CHECK_TYPES = new Set([
  DRAG_START,
  LOCATION_CHANGE,
  USER_NAVIGATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_MOVE_AND_UPDATE,
]);

type CheckedAction = Action &
  ActionFlags & {
    persist?: boolean;
    moveOperation?: ElementMoveOperation;
    payload?: { state?: NavigationState };
  };

/**
 * Popups close only for what this user does here: not for another person or device, a new connection's greeting, a new
 * name in the address, or a neighbour that makes way.
 */
export const isPopupCloseCheck = ({ type, remote, persist, moveOperation, payload }: CheckedAction) =>
  CLOSE_CHECK_TYPES.has(type) &&
  !remote &&
  persist !== false &&
  !payload?.state?.isCorrection &&
  moveOperation !== ElementMoveOperation.COLLISION;

function runCloseCheck(state: ActivePopups, action: Action): ActivePopups {
  const closing = state.filterNot(
    (staysOpen, id) => id === PopupId.ELECTRON_UPDATE_REQUIRED || !!staysOpen?.(state, action),
  );
  return state.deleteAll(closing.keys());
}

export function popupActiveReducer(state: ActivePopups = Map(), action: PopupAction): ActivePopups {
  switch (action.type) {
    case POPUP_OPEN:
      return state.set(action.popupId, action.predicateFn ?? null);
    case POPUP_TOGGLE:
      // A popup that is held without a predicate stays open: the updater toggles its popup at every check.
      return state.get(action.popupId)
        ? state.delete(action.popupId)
        : state.set(action.popupId, action.predicateFn ?? null);
    case POPUP_CLOSE:
      if ('popupIds' in action) return state.deleteAll(action.popupIds);
      return action.closeAll ? state.clear() : state.delete(action.popupId);
    default:
      return isPopupCloseCheck(action) ? runCloseCheck(state, action) : state;
  }
}
