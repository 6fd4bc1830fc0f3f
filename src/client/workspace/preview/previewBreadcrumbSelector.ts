import type { ElementId, ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIsPublished } from '#common/permissions/boardSharing.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentGoverningBoards } from '../header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { getPublishPreviewStartingBoardId } from './previewSelector.ts';

/** The outermost published board or, where nothing is published, the board at which the preview started. */
const getPublishedRootElementId = (boards: ElementLike[], startingBoardId: ElementId | null) =>
  getElementId(boards.findLast(getIsPublished)) ?? startingBoardId;

/** From the root down. Without the root among the boards there is no way up. */
function getBreadcrumbsForRoot(boards: ElementLike[], rootId: ElementId | null) {
  const ids = getElementIds(boards);
  return ids.slice(0, ids.indexOf(rootId ?? '') + 1).reverse();
}

/** The boards that a visitor can go back to, down to the current one. */
export const getPublishedBreadcrumbIds = createShallowSelector(
  getCurrentGoverningBoards,
  getPublishPreviewStartingBoardId,
  (boards, startingBoardId) => getBreadcrumbsForRoot(boards, getPublishedRootElementId(boards, startingBoardId)),
);
