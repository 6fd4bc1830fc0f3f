import type { AppAction } from '#common/actions/actionTypes.ts';
import type { ElementAction } from '#common/elements/elementActionTypes.ts';
import { elementsReducer } from '../../element/reducers/elementsReducer.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { isElementEdit } from '../socket/editedElementIds.ts';

/** The state with its elements as the action will leave them; all else stays as it is. */
export const previewElementChange = (state: RootState, action: AppAction): RootState =>
  isElementEdit(action) ? state.set('elements', elementsReducer(getElements(state), action as ElementAction)) : state;
