import type { RootState } from '../../store/storeTypes.ts';

export const selectIsAppVisible = (state: RootState) => state.get('app').get('appVisibility').isAppVisible;
