import type { RootState } from '../../store/storeTypes.ts';

export const getBoardExports = (state: RootState) => state.get('boardExport');
