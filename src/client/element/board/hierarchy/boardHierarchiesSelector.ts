import type { RootState } from '../../../store/storeTypes.ts';

export const getBoardHierarchiesMapSelector = (state: RootState) => state.get('app').get('boardHierarchies');
