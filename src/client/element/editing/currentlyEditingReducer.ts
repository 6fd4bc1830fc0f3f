import { Map as ImMap, type MapOf } from 'immutable';
import { ELEMENT_EDIT_COMPLETE, ELEMENT_EDIT_START, ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import type { VisibleConnectionStatusAction } from '../../offline/visibleConnectionStatus/visibleConnectionStatusActions.ts';
import {
  VISIBLE_CONNECTION_STATUS_CHANGED,
  VisibleConnectionStatus,
} from '../../offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import type { DragStartAction } from '../../utils/dnd/draggingActions.ts';
import { DRAG_START } from '../../utils/dnd/draggingConstants.ts';
import type { ElementsSelectedAction } from '../selection/selectionActions.ts';
import type { ElementEditCompleteAction, ElementEditStartAction } from './currentlyEditingActions.ts';

type CurrentlyEditingFields = { id: string | null; editorId?: string; editorKey?: string };

type CurrentlyEditingState = MapOf<CurrentlyEditingFields>;

type EditingAction =
  | ElementEditStartAction
  | ElementEditCompleteAction
  | ElementsSelectedAction
  | DragStartAction
  | VisibleConnectionStatusAction;

const initialState = ImMap<CurrentlyEditingFields>({ id: null });

export function currentlyEditingReducer(state = initialState, action: EditingAction): CurrentlyEditingState {
  switch (action.type) {
    case ELEMENT_EDIT_START:
      return state.set('id', action.id).set('editorId', action.editorId).set('editorKey', action.editorKey);
    case ELEMENT_EDIT_COMPLETE:
      return initialState;
    case ELEMENTS_SELECTED:
      if (action.isRepeated) return state;
      return action.ids.length === 1 && action.ids[0] === state.get('id') ? state : initialState;
    // The window is covered then, which the socket's own loss need not mean.
    case VISIBLE_CONNECTION_STATUS_CHANGED:
      return action.status === VisibleConnectionStatus.disconnected ? initialState : state;
    case DRAG_START:
      return action.finishEditing ? initialState : state;
    default:
      return state;
  }
}
