import type { RootState } from '#client/store/storeTypes.ts';

export const getBoardHierarchiesMapSelector = (state: RootState) => state.get('app').get('boardHierarchies');
