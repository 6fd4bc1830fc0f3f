import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIsPublished } from '#common/permissions/boardSharing.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentGoverningBoards } from '../header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { getPublishPreviewStartingBoardId } from './previewSelector.ts';

/**
 * The boards above the current one that a visitor can go back to, from the top down: as far as the outermost
 * published board or, where nothing is published, the board at which the preview started.
 */
export const getPublishedBreadcrumbBoards = createShallowSelector(
  getCurrentGoverningBoards,
  getPublishPreviewStartingBoardId,
  (boards, startingBoardId) => {
    const root = boards.findLast(getIsPublished) ?? boards.find((board) => getElementId(board) === startingBoardId);
    return root ? boards.slice(1, boards.indexOf(root) + 1).reverse() : [];
  },
);
