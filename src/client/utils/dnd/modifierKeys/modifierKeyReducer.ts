import { Map, type MapOf } from 'immutable';
import type { DragEndAction } from '../draggingActions.ts';
import { DRAG_END } from '../draggingConstants.ts';
import type { ModifierKeyAction } from './modifierKeyActions.ts';
import { DRAG_MODIFIER_KEYS_SET, type ModifierKeys } from './modifierKeyConstants.ts';

type ModifierKeysState = MapOf<ModifierKeys>;

const initialState = Map<ModifierKeys>({ ctrlKey: false, shiftKey: false, altKey: false, metaKey: false });

export function modifierKeyReducer(
  state: ModifierKeysState = initialState,
  action: ModifierKeyAction | DragEndAction,
): ModifierKeysState {
  switch (action.type) {
    case DRAG_MODIFIER_KEYS_SET:
      return Map(action.modifierKeys);
    case DRAG_END:
      return initialState;
    default:
      return state;
  }
}
