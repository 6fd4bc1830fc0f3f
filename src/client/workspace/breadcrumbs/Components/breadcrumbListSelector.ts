import { sumBy } from 'es-toolkit';
import { isDetachedBreadcrumbReady } from '#client/app/initialisation/initialisationSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserIsGuest, getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { ROOT_BOARD_TITLES } from '#common/boards/boardConstants.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { createDeepSelector } from '#common/utils/selectorFactories.ts';
import { getSidebarBreadcrumbIds } from '../../sidebar/sidebarSelector.ts';

const BREADCRUMB_PADDING = 56;
const CHARACTER_WIDTH = 5.9;

export type BreadcrumbPathEntry = {
  elementId: string;
  title: string | null | undefined;
  isRoot: boolean;
  /** The estimated width in pixels: deciding what fits takes no layout. */
  size: number;
};

export const detachedBreadcrumbIsValidSelector = (state: RootState) =>
  getCurrentUserIsGuest(state) || isDetachedBreadcrumbReady(state);

export const getBreadcrumbPath = createDeepSelector(
  getSidebarBreadcrumbIds,
  getElements,
  getCurrentUserRootBoardId,
  (path, elements, rootBoardId) =>
    path.map((elementId): BreadcrumbPathEntry => {
      const isRoot = elementId === rootBoardId;
      const title = isRoot ? ROOT_BOARD_TITLES.WORKSPACE : getTitle(elements.get(elementId));
      return { elementId, title, isRoot, size: BREADCRUMB_PADDING + CHARACTER_WIDTH * (title?.length ?? 0) };
    }),
);

/** The entries that the width has no room for. The farthest go first; the two ends always stay. */
export function getTruncatedEntries(entries: BreadcrumbPathEntry[], availableWidth: number) {
  let excess = sumBy(entries, ({ size }) => size) - availableWidth;
  const truncated: BreadcrumbPathEntry[] = [];
  for (const entry of entries.slice(1, -1)) {
    if (excess <= 0) break;
    truncated.push(entry);
    excess -= entry.size;
  }
  return truncated;
}
