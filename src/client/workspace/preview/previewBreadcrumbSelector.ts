import type { ElementId, ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIsPublished } from '#common/permissions/boardSharing.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentGoverningBoards } from '../header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { getPublishPreviewStartingBoardId } from './previewSelector.ts';

/** The outermost published board, else the board at which the preview started, else the current one. */
const getPublishedRootElementId = (boards: ElementLike[], startingBoardId: ElementId | null) =>
  getElementId(boards.findLast(getIsPublished)) ?? startingBoardId ?? getElementId(boards[0]);

/** From the root down. Where the root is not among the boards, all of them can be gone back to. */
function getBreadcrumbsForRoot(boards: ElementLike[], rootId: ElementId | undefined) {
  const ids = getElementIds(boards);
  const rootIndex = ids.indexOf(rootId ?? '');
  return (rootIndex < 0 ? ids : ids.slice(0, rootIndex + 1)).reverse();
}

/** The boards that a visitor can go back to, down to the current one. */
export const getPublishedBreadcrumbIds = createShallowSelector(
  getCurrentGoverningBoards,
  getPublishPreviewStartingBoardId,
  (boards, startingBoardId) => getBreadcrumbsForRoot(boards, getPublishedRootElementId(boards, startingBoardId)),
);
