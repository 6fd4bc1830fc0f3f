import type { ElementLike } from '#common/elements/elementModel.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike, isDocument, isImage, isSketch } from '#common/elements/utils/elementTypeUtils.ts';
import { activeModalIdSelector } from '../../components/modal/modalSelector.ts';
import { isModalHoldingFocus } from '../../components/modal/useModalFocus.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getSelectedElements } from '../../element/selection/selectedElementsSelector.ts';
import { fullVirtualBoardParentGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { navigateToBoard, navigateToElement, returnToCurrentBoard } from '../../routing/navigationActions.ts';
import { matchPath } from '../../routing/pathPattern.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { getLocationPathname } from '../../routing/routingSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserRootBoardId } from '../../user/currentUserSelector.ts';
import { getPreviousViewedBoardId } from '../../user/navigationHistory/navigationHistorySelector.ts';
import { breadcrumbSelector } from '../breadcrumbs/breadcrumbSelector.ts';

/** From the top of a hierarchy that does not reach the home board, the way up leads there. */
export const dispatchNavigateUpHierarchy = (): AppThunk => (dispatch, getState) => {
  const { path, detached } = breadcrumbSelector(getState());
  const boardId = path.at(-2) ?? (detached && getCurrentUserRootBoardId(getState()));
  if (boardId) dispatch(navigateToBoard({ boardId }));
};

/** Back down to the board from which the user came up. */
export const dispatchNavigateDownHierarchy = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const currentBoardId = getCurrentBoardId(state);
  const boardId = getPreviousViewedBoardId(state);
  if (!boardId || !currentBoardId) return;
  if (fullVirtualBoardParentGraphSelector(state)[boardId]?.includes(currentBoardId))
    dispatch(navigateToBoard({ boardId }));
};

const opensInModal = (element: ElementLike) => isDocument(element) || isSketch(element) || isImage(element);
export const isOpenable = (element: ElementLike) => isBoardLike(element) || opensInModal(element);

export const handleNavigation =
  (element: ElementLike): AppThunk =>
  (dispatch) => {
    const id = getLinkedElementId(element);
    if (!id) return;
    if (isBoardLike(element)) dispatch(navigateToBoard({ boardId: id }));
    if (opensInModal(element)) dispatch(navigateToElement({ elementId: id }));
  };

/** What cannot be selected, on a board that one may only read or in somebody else's hands, can still have the focus. */
function getFocusedElement(state: RootState) {
  const focused = document.activeElement;
  return focused instanceof HTMLElement ? getElements(state).get(focused.dataset.elementId ?? '') : undefined;
}

/** The one selected element, if it leads anywhere. */
export function getElementOpenedBySpace(state: RootState) {
  const selected = getSelectedElements(state).toArray();
  const [element, ...others] = selected.length > 0 ? selected : [getFocusedElement(state)];
  return element && others.length === 0 && isOpenable(element) ? element : undefined;
}

/** Opens the one selected element; a second press closes its modal. */
export const handleSpaceShortcutAction = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  if (!activePopupSelector(state).isEmpty()) return;
  if (matchPath(ROUTE_PATHS.ELEMENT, getLocationPathname(state))) return dispatch(returnToCurrentBoard());

  const element = getElementOpenedBySpace(state);
  if (element && !activeModalIdSelector(state) && !isModalHoldingFocus()) dispatch(handleNavigation(element));
};
