import { getIsPublishedPasswordProtected } from '#common/permissions/boardSharing.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getPublishingBoard } from '../header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { getPublishPreviewPasswordValidated, isPublishPreviewModeEnabledSelector } from '../preview/previewSelector.ts';

/** In the publish preview: the board whose link would ask a visitor for its password. */
export function getLockedPreviewBoard(state: RootState) {
  if (!isPublishPreviewModeEnabledSelector(state) || getPublishPreviewPasswordValidated(state)) return undefined;
  const board = getPublishingBoard(state);
  return getIsPublishedPasswordProtected(board) ? board : undefined;
}
