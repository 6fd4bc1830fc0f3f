import { combineSlices, type StateOf } from '../../store/combineSlices.ts';
import { popupActiveReducer } from './popupActiveReducer.ts';

const popupReducers = {
  active: popupActiveReducer,
};

export type PopupState = StateOf<typeof popupReducers>;
export type PopupStateKey = keyof typeof popupReducers;

export const popupReducer = combineSlices(popupReducers);
