import { fromJS, Map as ImMap } from 'immutable';
import type { ElementFilterAction } from './elementFilterActions.ts';
import { ELEMENT_FILTER_CLEAR, ELEMENT_FILTER_SET } from './elementFilterConstants.ts';

type ElementFilterState = ImMap<string, unknown>;

const initialState: ElementFilterState = ImMap();

export function elementFilterReducer(state = initialState, action: ElementFilterAction): ElementFilterState {
  switch (action.type) {
    case ELEMENT_FILTER_SET:
      return ImMap<unknown>(action.elementFilter).map((value) => fromJS(value));
    case ELEMENT_FILTER_CLEAR:
      return initialState;
    default:
      return state;
  }
}
