import {
  PREVIEW_MODE_END,
  PREVIEW_MODE_START,
  PREVIEW_MODES,
  PUBLISH_PREVIEW_PASSWORD_VALIDATED,
} from './previewConstants.ts';

export const startPublishPreviewMode = (startingBoardId: string) =>
  ({ type: PREVIEW_MODE_START, startingBoardId, mode: PREVIEW_MODES.PUBLISH_PREVIEW }) as const;

export const endPreviewMode = () => ({ type: PREVIEW_MODE_END }) as const;

export const setPublishPreviewPasswordValidated = () => ({ type: PUBLISH_PREVIEW_PASSWORD_VALIDATED }) as const;

export type PreviewAction = ReturnType<
  typeof startPublishPreviewMode | typeof endPreviewMode | typeof setPublishPreviewPasswordValidated
>;
