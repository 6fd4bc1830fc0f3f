import { Map, type MapOf } from 'immutable';
import type { ResizingAction } from './resizingActions.ts';
import { ELEMENT_RESIZING_END, ELEMENT_RESIZING_START } from './resizingConstants.ts';

type ResizingFields = { isResizing: boolean; resizedElementId: string | null };
type ResizingState = MapOf<ResizingFields>;

const IDLE = Map<ResizingFields>({ isResizing: false, resizedElementId: null });

export function resizingReducer(state: ResizingState = IDLE, action: ResizingAction): ResizingState {
  switch (action.type) {
    case ELEMENT_RESIZING_START:
      return state.set('isResizing', true).set('resizedElementId', action.elementId);
    case ELEMENT_RESIZING_END:
      return IDLE;
    default:
      return state;
  }
}
