import type { RootState } from '../store/storeTypes.ts';

export const getCurrentFocus = (state: RootState) => state.get('app').get('currentFocus').get('section');
