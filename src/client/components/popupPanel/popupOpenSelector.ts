import type { RootState } from '../../store/storeTypes.ts';
import type { PopupStateKey } from './popupReducer.ts';

export const popupSelector =
  <Key extends PopupStateKey>(key: Key) =>
  (state: RootState) =>
    state.get('app').get('popup').get(key);

export const activePopupSelector = popupSelector('active');

export const popupOpenSelector = (popupId: string) => (state: RootState) => activePopupSelector(state).has(popupId);
