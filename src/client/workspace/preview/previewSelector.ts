import type { RootState } from '../../store/storeTypes.ts';
import { PREVIEW_MODES } from './previewConstants.ts';

const getPreview = (state: RootState) => state.get('app').get('preview');

export const isPublishPreviewModeEnabledSelector = (state: RootState) =>
  getPreview(state).get('mode') === PREVIEW_MODES.PUBLISH_PREVIEW;

export const getPublishPreviewStartingBoardId = (state: RootState) => getPreview(state).get('startingBoardId');
export const getPublishPreviewPasswordValidated = (state: RootState) => getPreview(state).get('passwordValidated');
