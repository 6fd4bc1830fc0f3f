import { Map as ImMap, type MapOf } from 'immutable';
import { ELEMENT_EDIT_COMPLETE, ELEMENT_EDIT_START, ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import type { DragStartAction } from '../../utils/dnd/draggingActions.ts';
import { DRAG_START } from '../../utils/dnd/draggingConstants.ts';
import type { ElementsSelectedAction } from '../selection/selectionActions.ts';
import type { ElementEditCompleteAction, ElementEditStartAction } from './currentlyEditingActions.ts';

type CurrentlyEditingFields = {
  id: string | null;
  editorId?: string;
  editorKey?: string;
  /** What was being edited here when somebody took it over, until the user turns to something else. */
  takenId?: string;
  takenBy?: string | null;
};

type CurrentlyEditingState = MapOf<CurrentlyEditingFields>;

type EditingAction = ElementEditStartAction | ElementEditCompleteAction | ElementsSelectedAction | DragStartAction;

const initialState = ImMap<CurrentlyEditingFields>({ id: null });

export function currentlyEditingReducer(state = initialState, action: EditingAction): CurrentlyEditingState {
  switch (action.type) {
    case ELEMENT_EDIT_START:
      return initialState.set('id', action.id).set('editorId', action.editorId).set('editorKey', action.editorKey);
    case ELEMENT_EDIT_COMPLETE:
      return action.takenBy === undefined
        ? initialState
        : initialState.set('takenId', action.id).set('takenBy', action.takenBy);
    case ELEMENTS_SELECTED:
      if (action.isRepeated) return state;
      return action.ids.length === 1 && action.ids[0] === (state.get('id') ?? state.get('takenId'))
        ? state
        : initialState;
    case DRAG_START:
      return action.finishEditing ? initialState : state;
    default:
      return state;
  }
}
