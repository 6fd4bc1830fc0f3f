import type { RootState } from '#client/store/storeTypes.ts';

export const getDragModifierKeys = (state: RootState) => state.get('app').get('dragModifierKeys');

export const getIsCopyDrag = (state: RootState) => getDragModifierKeys(state).get('altKey');
export const getIsAxisLockedDrag = (state: RootState) => getDragModifierKeys(state).get('shiftKey');
