import { compact } from 'es-toolkit';
import { getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { elementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector, selectIsDesktopAppMode } from '../../platform/platformSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUser, getIsFeatureEnabledForCurrentUser } from '../../user/currentUserSelector.ts';
import { getIsPresentationMode } from '../presentation/presentationSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '../preview/previewSelector.ts';

export const getCurrentUserFavoriteBoardsRootId = (state: RootState) =>
  getCurrentUser(state).get('favouriteBoardsRootId');
export const getCurrentUserArchiveRootId = (state: RootState) => getCurrentUser(state).get('archiveRootId');
export const getCurrentUserSharedRootId = (state: RootState) => getCurrentUser(state).get('sharedRootId');

const getIsSidebarPrototypeEnabled = getIsFeatureEnabledForCurrentUser(ExperimentId.favouritesSidebarPrototype);

/** There is no sidebar where the board is shown as other people get to see it. */
export const getIsSidebarShown = (state: RootState) =>
  getIsSidebarPrototypeEnabled(state) &&
  selectIsDesktopAppMode(state) &&
  !getIsPresentationMode(state) &&
  !isPublishPreviewModeEnabledSelector(state) &&
  !isPlatformIframe(getPlatformDetailsSelector(state));

/** The root boards that only the sidebar lists; none without it. */
export const getSidebarRootIds = createShallowSelector(
  getIsSidebarPrototypeEnabled,
  getCurrentUserFavoriteBoardsRootId,
  getCurrentUserArchiveRootId,
  getCurrentUserSharedRootId,
  (isEnabled, ...rootIds) => (isEnabled ? compact(rootIds) : []),
);

function getIsCurrentBoardInSharedRoot(state: RootState) {
  const aliasIds = elementGraphSelector(state)[getCurrentUserSharedRootId(state) ?? ''] ?? [];
  return aliasIds.some((id) => getLinkTo(getElements(state).get(id)) === getCurrentBoardId(state));
}

/** With the sidebar, a trail leaves out the favourites root, and a shared board's leads through the shared root. */
export const getSidebarBreadcrumbIds = createShallowSelector(
  (_state: RootState, { path }: { path: readonly string[] }) => path,
  getIsSidebarPrototypeEnabled,
  getCurrentUserFavoriteBoardsRootId,
  (state: RootState) => getCurrentBoardId(state),
  (state: RootState) => getIsCurrentBoardInSharedRoot(state) && getCurrentUserSharedRootId(state),
  (path, isEnabled, favouritesRootId, boardId, sharedRootId) => {
    if (!isEnabled) return path;
    const ids = path.filter((id) => id !== favouritesRootId);
    return sharedRootId && ids.at(-1) === boardId ? ids.toSpliced(1, 0, sharedRootId) : ids;
  },
);
