import { deselectAll } from '#common/elements/selectionActions.ts';
import {
  ELEMENTS_DESELECTED,
  ELEMENTS_FORCE_REMOTE_DESELECT,
  ELEMENTS_SELECTED,
  SELECTION_ADDITIVE_SET,
} from '#common/elements/selectionConstants.ts';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { LINE_EDGES } from '#common/lines/lineConstants.ts';
import { getEdgeBranch } from '#common/lines/linePropertyUtils.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isInOthersHands } from '../../remoteActivity/remoteSelectedElementsSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getClipboardCutIds } from '../../workspace/clipboard/clipboardSelectors.ts';
import { getIsHideCommentsEnabled } from '../../workspace/presentation/presentationSelector.ts';
import { finishCurrentEditing, finishEditingElement } from '../editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { elementGraphSelector } from '../selectors/elementGraphSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getSelectedElementIdSet, getSelectedElementIds, isSelectionAdditive } from './selectedElementsSelector.ts';
import { isAttemptingMultiSelect } from './selectionUtils.ts';

type Deselection = { ids: readonly string[]; transactionId?: number };

/** `rangeAnchors` names, by the id of a list, the element from which a range in that list starts. */
type Selection = Deselection & { rangeAnchors?: Record<string, string> };

export const selectElements = ({ ids, rangeAnchors, transactionId }: Selection) =>
  ({ type: ELEMENTS_SELECTED, ids, rangeAnchors, transactionId, sync: true }) as const;
export type ElementsSelectedAction = ReturnType<typeof selectElements> & { isRepeated?: boolean };

/** Tells the others what is selected already. In this window nothing changes, and the editing goes on. */
export const repeatSelection = (ids: readonly string[]): ElementsSelectedAction => ({
  ...selectElements({ ids }),
  isRepeated: true,
});

export const deselectElements = ({ ids, transactionId }: Deselection) =>
  ({ type: ELEMENTS_DESELECTED, ids, transactionId, sync: true }) as const;
export type ElementsDeselectedAction = ReturnType<typeof deselectElements> & { isForOthers?: boolean };

/** Switches the mode in which a tap adds an element to the selection or takes it out, as with a modifier key. */
export const setSelectionAdditive = (isAdditive: boolean) => ({ type: SELECTION_ADDITIVE_SET, isAdditive }) as const;

/** `userId` is the one who loses the selection. */
export const forceRemoteDeselect = (userId: string, ids: readonly string[]) =>
  ({ type: ELEMENTS_FORCE_REMOTE_DESELECT, userId, ids, sync: true }) as const;
export type ForceRemoteDeselectAction = ReturnType<typeof forceRemoteDeselect>;

export const deselectAllElements =
  ({ sync }: { sync?: boolean } = {}): AppThunk =>
  (dispatch, getState) => {
    const ids = getSelectedElementIds(getState());
    if (ids.isEmpty()) return;
    dispatch({ ...deselectAll({ userId: getCurrentUserId(getState()), sync }), ids: ids.toArray() });
  };

/** Cut elements are out of sight, so no key may act on them. */
const withoutCut = (state: RootState, ids: readonly string[]) => ids.filter((id) => !getClipboardCutIds(state).has(id));

/** A presentation can hide the comments, and with them the lines that join them. */
function isHiddenWithComments(state: RootState, id: string) {
  if (!getIsHideCommentsEnabled(state)) return false;
  const elements = getElements(state);
  const element = elements.get(id);
  return [element, ...LINE_EDGES.map((edge) => getEdgeBranch(elements, element, edge)[0])].some(isCommentThread);
}

/** Those of the elements that a gesture may select beside the one that it points at. */
export const getFreeIds = (state: RootState, ids: readonly string[]) =>
  withoutCut(state, ids).filter((id) => !isInOthersHands(state, id) && !isHiddenWithComments(state, id));

export const selectOnlyElements =
  ({ ids: requested, rangeAnchors, transactionId }: Selection): AppThunk =>
  (dispatch, getState) => {
    const ids = withoutCut(getState(), requested);
    const wanted = new Set(ids);
    const others = getSelectedElementIds(getState()).filterNot((id) => wanted.has(id));
    if (!others.isEmpty()) dispatch(deselectElements({ ids: others.toArray(), transactionId }));
    if (ids.length > 0) dispatch(selectElements({ ids, rangeAnchors, transactionId }));
  };

/** Selects these elements by sending only the difference, if there is any: for a gesture that asks on every frame. */
export const changeSelectionTo =
  (wanted: ReadonlySet<string>): AppThunk =>
  (dispatch, getState) => {
    const selected = getSelectedElementIdSet(getState());
    const leaving = [...selected].filter((id) => !wanted.has(id));
    const joining = [...wanted].filter((id) => !selected.has(id));
    if (leaving.length > 0) dispatch(deselectElements({ ids: leaving }));
    const freeIds = getFreeIds(getState(), joining);
    if (freeIds.length > 0) dispatch(selectElements({ ids: freeIds }));
  };

export const toggleElementsSelection =
  ({ ids, rangeAnchors, transactionId }: Selection): AppThunk =>
  (dispatch, getState) => {
    const selected = getSelectedElementIdSet(getState());
    const leaving = ids.filter((id) => selected.has(id));
    const joining = ids.filter((id) => !selected.has(id));
    if (leaving.length > 0) dispatch(deselectElements({ ids: leaving, transactionId }));
    if (joining.length > 0) dispatch(selectElements({ ids: joining, rangeAnchors, transactionId }));
  };

/** Lets the others have an element that stays selected here. */
export const offerElement =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    if (!getSelectedElementIdSet(getState()).has(id)) return;
    dispatch<ElementsDeselectedAction>({ ...deselectElements({ ids: [id] }), isForOthers: true });
  };

/** Ends editing and selection at a press on an empty place. */
export const releaseAll =
  (press: Parameters<typeof isAttemptingMultiSelect>[0]): AppThunk =>
  (dispatch, getState) => {
    if (isAttemptingMultiSelect(press) || isSelectionAdditive(getState())) return;
    dispatch(finishCurrentEditing());
    dispatch(deselectAllElements());
  };

/** Selects these elements, but for what somebody else is at work on: that is taken over one by one. */
export const selectAllFree =
  (ids: readonly string[], transactionId?: number): AppThunk =>
  (dispatch, getState) =>
    dispatch(selectOnlyElements({ ids: getFreeIds(getState(), ids), transactionId }));

/** Selects all that stands on the current board's canvas; what lies in a column goes with the column. */
export const selectAllElements = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const boardId = getCurrentBoardId(state);
  const childIds = (boardId && elementGraphSelector(state)[boardId]) || [];
  dispatch(selectAllFree(childIds.filter((id) => isElementOnCanvas(getElements(state).get(id)))));
};

/** Ends the editing and the selection of the elements, as far as they are in hand. */
export const releaseElements =
  (ids: readonly string[]): AppThunk =>
  (dispatch, getState) => {
    const editedId = getCurrentlyEditingId(getState());
    if (editedId && ids.includes(editedId)) dispatch(finishEditingElement(editedId));

    const selected = getSelectedElementIdSet(getState());
    const leaving = ids.filter((id) => selected.has(id));
    if (leaving.length > 0) dispatch(deselectElements({ ids: leaving }));
  };

/** Lets go of a board and of those around it. On the board itself they are out of sight, and no key may act on them. */
export const releaseBoardInView =
  (boardId: string | null): AppThunk =>
  (dispatch, getState) =>
    dispatch(releaseElements(getElementPathIds(getElements(getState()), boardId)));

/** Lets go of the elements and of what lies in them, which goes out of sight with them. */
export const releaseWithContents =
  (ids: Iterable<string>): AppThunk =>
  (dispatch, getState) => {
    const hiddenIds = new Set(ids);
    const elements = getElements(getState());
    const heldIds = [...getSelectedElementIds(getState()), getCurrentlyEditingId(getState()) ?? ''];
    const isHidden = (heldId: string) => getElementPathIds(elements, heldId).some((id) => hiddenIds.has(id));
    dispatch(releaseElements(heldIds.filter(isHidden)));
  };
