import type { RootState } from '../store/storeTypes.ts';

export const getPageIdSelector = (state: RootState) => state.get('app').get('session').get('pageId');
