import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { canRead, canWrite } from '#common/permissions/permissionUtil.ts';
import { getCurrentBoard, isShowingTemplateSelector } from '../currentBoard/currentBoardIdSelector.ts';
import {
  areCurrentBoardAncestorsFetched,
  getCurrentBoardError,
  isCurrentBoardFetched,
  isCurrentBoardFetching,
  isCurrentBoardRoot,
} from '../element/board/boardSelector.ts';
import { getDuplicateLoadingForCurrentBoard } from '../element/duplicate/elementDuplicateSelector.ts';
import type { RootState } from '../store/storeTypes.ts';
import { isNetworkError } from '../utils/errorUtil.ts';
import { getCurrentBoardPermissions } from '../utils/permissions/permissionsSelector.ts';
import { selectHasSocketLostConnection } from '../utils/socket/socketConnectionSelector.ts';
import { isPublishPreviewModeEnabledSelector } from './preview/previewSelector.ts';

const PRODUCT_NAME = 'Quorvine';

export const isEditableSelector = (state: RootState) => canWrite(getCurrentBoardPermissions(state));

/** A template that is shown in place of the board can be looked at, not worked on. */
export const blockTemplateInteractionSelector = (state: RootState) => isShowingTemplateSelector(state);

/** The home board needs none, except in a preview: there the header holds the way out. */
export const hasBoardHeader = (state: RootState) =>
  !isCurrentBoardRoot(state) || isPublishPreviewModeEnabledSelector(state);

export function pageTitleSelector(state: RootState) {
  const title = isCurrentBoardRoot(state) ? undefined : getTitle(getCurrentBoard(state));
  return title ? `${title} - ${PRODUCT_NAME}` : PRODUCT_NAME;
}

/** Rights are handed down from the boards above, so they are lost with a board that has left the store. */
const hasCurrentBoardAncestorError = (state: RootState) =>
  !canRead(getCurrentBoardPermissions(state)) && !areCurrentBoardAncestorsFetched(state);

/**
 * The store lacks the board or its contents, and a request for them would fail or has done so. A further attempt changes
 * nothing about that until it succeeds.
 */
export function isCurrentBoardOutOfReach(state: RootState) {
  const isHeld = isCurrentBoardFetched(state) && getCurrentBoard(state) && !getDuplicateLoadingForCurrentBoard(state);
  if (isHeld) return false;
  return (
    isNetworkError(getCurrentBoardError(state)) ||
    (!isCurrentBoardFetching(state) && selectHasSocketLostConnection(state))
  );
}

/** The board counts as fetched, but the store lacks what it takes to show it. */
export const hasHierarchicalBoardErrorSelector = (state: RootState) =>
  isCurrentBoardFetched(state) &&
  !getCurrentBoardError(state) &&
  (!getCurrentBoard(state) || hasCurrentBoardAncestorError(state));
