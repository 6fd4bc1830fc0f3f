import type { RootState } from '../store/storeTypes.ts';

export const getCurrentUser = (state: RootState) => state.get('app').get('currentUser');

export const getCurrentUserId = (state: RootState) => getCurrentUser(state).get('_id');

export const getCurrentUserIsGuest = (state: RootState) => getCurrentUser(state).get('isGuest');
