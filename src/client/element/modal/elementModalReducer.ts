import { combineSlices } from '../../store/combineSlices.ts';
import type { ElementModalAction } from './elementModalActions.ts';
import { ELEMENT_MODAL_ELEMENT_ID_CLEAR, ELEMENT_MODAL_ELEMENT_ID_SET } from './elementModalConstants.ts';

function elementModalElementIdReducer(state: string | null = null, action: ElementModalAction): string | null {
  switch (action.type) {
    case ELEMENT_MODAL_ELEMENT_ID_SET:
      return action.elementId;
    case ELEMENT_MODAL_ELEMENT_ID_CLEAR:
      return null;
    default:
      return state;
  }
}

export const elementModalReducer = combineSlices({ elementId: elementModalElementIdReducer });
