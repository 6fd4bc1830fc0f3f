import { getIsPublishedPasswordProtected } from '#common/permissions/boardSharing.ts';
import { getCurrentBoardHasPasswordProtectedError } from '../../element/board/boardPasswordProtectedSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getPublishingBoard } from '../header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { getPublishPreviewPasswordValidated, isPublishPreviewModeEnabledSelector } from '../preview/previewSelector.ts';

/** In the publish preview: the board whose link would ask a visitor for its password. */
export function getLockedPreviewBoard(state: RootState) {
  if (!isPublishPreviewModeEnabledSelector(state) || getPublishPreviewPasswordValidated(state)) return undefined;
  const board = getPublishingBoard(state);
  return getIsPublishedPasswordProtected(board) ? board : undefined;
}

/** The board's password is asked for, or would be asked of a visitor. Until then not even its title is known. */
export const isCurrentBoardLocked = (state: RootState) =>
  getCurrentBoardHasPasswordProtectedError(state) || !!getLockedPreviewBoard(state);
