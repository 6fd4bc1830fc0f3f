import type { RootState } from '#client/reducers/index.ts';

export const getIsAnnotationModeEnabled = (state: RootState) => state.get('app').get('annotation').enabled;
export const getAnnotationEditedElementId = (state: RootState) => state.get('app').get('annotation').elementId;
