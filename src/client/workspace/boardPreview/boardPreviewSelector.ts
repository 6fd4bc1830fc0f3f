import type { RootState } from '../../store/storeTypes.ts';

export const isBoardPreviewEnabledSelector = (state: RootState) => state.get('app').get('boardPreview').get('enabled');
