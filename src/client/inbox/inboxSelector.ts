import { InboxState } from '#common/boards/boardConstants.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementInList, isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getElementId,
  getElementIds,
  getInboxState,
  getParentId,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoard, getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { isCurrentBoardFetched } from '../element/board/boardSelector.ts';
import { getCurrentlyEditingId } from '../element/editing/currentlyEditingSelector.ts';
import { getIsElementFilterActive } from '../element/elementFilter/elementFilterSelector.ts';
import { getSelectedElements } from '../element/selection/selectedElementsSelector.ts';
import { getCurrentBoardInboxElements } from '../element/selectors/currentBoardSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { getCurrentFocus } from '../focus/focusSelector.ts';
import { getIsSheetOpen } from '../mobile/structural/sheet/sheetSelectors.ts';
import { selectIsMobileAppMode } from '../platform/platformSelector.ts';
import type { RootState } from '../store/storeTypes.ts';
import { WORKSPACE_SECTIONS } from '../workspace/workspaceConstants.ts';

/** In a to-do list or a column that lies there, too. */
export const isInInbox = (state: RootState, elementId?: string | null) =>
  getBranchElements(getElements(state), elementId).some(
    (element) => isElementInList(element) && getParentId(element) === getCurrentBoardId(state),
  );

export const isEditingInInbox = (state: RootState) => isInInbox(state, getCurrentlyEditingId(state));

export const isSelectedInInbox = (state: RootState) =>
  getSelectedElements(state).some((element) => isInInbox(state, getElementId(element)));

/** The elements in the current board's inbox, from the top. */
export const getInboxElementIds = createShallowSelector(getCurrentBoardInboxElements, (elements) =>
  getElementIds(elements.toSorted(sortByScoreProperty)),
);

/** A filter holds the inbox open, as its finds may lie there. So does typing in it: a collaborator may close it. */
const getIsInboxPanelOpen = (state: RootState) =>
  isCurrentBoardFetched(state) &&
  (getInboxState(getCurrentBoard(state)) === InboxState.OPEN ||
    getIsElementFilterActive(state) ||
    isEditingInInbox(state));

export const getIsInboxOpen = (state: RootState) =>
  selectIsMobileAppMode(state) ? getIsSheetOpen('Inbox')(state) : getIsInboxPanelOpen(state);

/** Elements on the canvas can be selected without a click there, so the selection has the last word. */
export const getIsWorkingInInbox = (state: RootState) =>
  getCurrentFocus(state) === WORKSPACE_SECTIONS.INBOX &&
  getIsInboxOpen(state) &&
  !getSelectedElements(state).some(isElementOnCanvas);
