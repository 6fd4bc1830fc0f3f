import { compact } from 'es-toolkit';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getNearestBoardId } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getSelectedElements } from '../../element/selection/selectedElementsSelector.ts';
import { boardVisibleElementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getCurrentFocus } from '../../focus/focusSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';
import { getCurrentBoardPermissions, getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { WORKSPACE_SECTIONS } from '../workspaceConstants.ts';

/** The popups that list one of the user's root boards. */
const ROOT_LIST_POPUPS = [
  [PopupId.QUICK_NOTES, 'quickNotesRootId'],
  [PopupId.ARCHIVE, 'archiveRootId'],
  [PopupId.SHARED_WITH_YOU, 'sharedRootId'],
] as const;

/** The root boards whose lists are in view, each in its popup. */
const getOpenRootListIds = createShallowSelector(activePopupSelector, getCurrentUser, (popups, user) =>
  compact(ROOT_LIST_POPUPS.filter(([popupId]) => popups.has(popupId)).map(([, field]) => user.get(field))),
);

export const isRootListOpen = (state: RootState, boardId: string) => getOpenRootListIds(state).includes(boardId);

/** The root board in whose popup the user is working, if any. */
export function getFocusedRootListId(state: RootState) {
  if (getCurrentFocus(state) !== WORKSPACE_SECTIONS.QUICK_NOTES) return undefined;
  if (getSelectedElements(state).some(isElementOnCanvas)) return undefined;
  return getOpenRootListIds(state)[0];
}

/** The elements in the lists that are open beside the board. */
export const getRootListShownIds = createShallowSelector(
  boardVisibleElementGraphSelector,
  getOpenRootListIds,
  (graph, openIds) => openIds.flatMap((id) => graph[id] ?? []),
);

const ROOT_LIST_FIELDS = [...ROOT_LIST_POPUPS.map(([, field]) => field), 'favouriteBoardsRootId'] as const;

/** The root board in whose list the element stands, beside the board in view and apart from it. */
export function getRootListIdAround(state: RootState, element: MaybeElement) {
  const boardId = getNearestBoardId(getElements(state), getParentId(element));
  if (!boardId || boardId === getCurrentBoardId(state)) return undefined;
  return ROOT_LIST_FIELDS.some((field) => getCurrentUser(state).get(field) === boardId) ? boardId : undefined;
}

const getPermissionsIn = (state: RootState, rootListId: string | null | undefined) =>
  rootListId ? getElementPermissions(state, { elementId: rootListId }) : getCurrentBoardPermissions(state);

/** The rights that govern an element where it is shown. */
export const getPermissionsAround = (state: RootState, element: MaybeElement) =>
  getPermissionsIn(state, getRootListIdAround(state, element));

/** The rights where the user is working: in a root board's popup, or else on the board in view. */
export const getFocusPermissions = (state: RootState) => getPermissionsIn(state, getFocusedRootListId(state));
