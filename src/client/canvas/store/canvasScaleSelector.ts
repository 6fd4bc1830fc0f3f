import type { RootState } from '../../store/storeTypes.ts';

/** Whether the overview is shown. */
export const isScaledSelector = (state: RootState) => state.get('app').get('canvas').get('scaled');
