import { List, Map, type MapOf } from 'immutable';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { LINE_POINT_DRAG_START } from '../../element/line/lineUiConstants.ts';
import { DND_3D_EFFECTS_SET } from '../../user/account/interfaceSettings/interfaceSettingsConstants.ts';
import type { AttachModeAction } from './attachMode/attachModeActions.ts';
import { ATTACH_MODE_END, ATTACH_MODE_START, type AttachModeType } from './attachMode/attachModeConstants.ts';
import type { DraggingAction, DropState } from './draggingActions.ts';
import { DRAG_END, DRAG_START, REPLACE_MODE_END, REPLACE_MODE_START } from './draggingConstants.ts';

type DraggingFields = {
  isDragging: boolean;
  draggedIds: List<string>;
  dropState: DropState | null;
  replaceModeHoveredElementId: string | null;
  attachMode: boolean;
  attachModeType: AttachModeType | null;
  attachModeHoveredElementId: string | null;
  /** Outermost first, so that leaving a nested element hands attach mode back to the one around it. */
  attachModeHoveredStack: List<string>;
};

type DraggingState = MapOf<DraggingFields>;

type HandledAction =
  | DraggingAction
  | AttachModeAction
  | { type: typeof USER_NAVIGATE | typeof DND_3D_EFFECTS_SET | typeof LINE_POINT_DRAG_START };

const initialState = Map<DraggingFields>({
  isDragging: false,
  draggedIds: List(),
  dropState: null,
  replaceModeHoveredElementId: null,
  attachMode: false,
  attachModeType: null,
  attachModeHoveredElementId: null,
  attachModeHoveredStack: List(),
});

const withAttachStack = (state: DraggingState, stack: List<string>) =>
  state
    .set('attachModeHoveredStack', stack)
    .set('attachMode', !stack.isEmpty())
    .set('attachModeHoveredElementId', stack.last(null));

function withoutFirst(stack: List<string>, id: string) {
  const index = stack.indexOf(id);
  return index < 0 ? stack : stack.delete(index);
}

export function draggingReducer(state: DraggingState = initialState, action: HandledAction): DraggingState {
  switch (action.type) {
    case DRAG_START:
      return state.set('dropState', null).set('isDragging', true).set('draggedIds', List(action.ids));
    case DRAG_END:
      return initialState.set('dropState', action.dropState ?? null);
    case USER_NAVIGATE:
    case DND_3D_EFFECTS_SET:
      return state.set('dropState', null);
    case REPLACE_MODE_START:
      return state.set('replaceModeHoveredElementId', action.elementId);
    case REPLACE_MODE_END:
      return state.set('replaceModeHoveredElementId', null);
    case ATTACH_MODE_START:
      return withAttachStack(state, state.get('attachModeHoveredStack').push(action.hoveredElementId)).set(
        'attachModeType',
        action.attachModeType,
      );
    case ATTACH_MODE_END:
      return withAttachStack(state, withoutFirst(state.get('attachModeHoveredStack'), action.hoveredElementId));
    case LINE_POINT_DRAG_START:
      return withAttachStack(state, List()).set('attachModeType', null);
    default:
      return state;
  }
}
