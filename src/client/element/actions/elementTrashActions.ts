import { partition } from 'es-toolkit';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { getOutermostIds } from '#common/elements/utils/elementBranchUtils.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getHasClones } from '#common/elements/utils/elementPropertyUtils.ts';
import { canContentBePermanentlyDeleted } from '#common/elements/utils/elementTrashUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { getRootListIdAround } from '../../workspace/rootList/rootListSelector.ts';
import { releaseWithContents } from '../selection/selectionActions.ts';
import { elementGraphSelector } from '../selectors/elementGraphSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import type { ChangeOptions } from './changeFlags.ts';
import { buildDeleteElementAction } from './elementCreateActions.ts';
import { moveElements } from './elementMoveActions.ts';

type TrashArgs = ChangeOptions & {
  currentBoardId: string;
  elementId?: string;
  elementIds?: Iterable<string>;
  keepSelection?: boolean;
};

/** Whether an element is empty and not worth keeping for the sake of its clones, or of the comments attached to it. */
function isDisposable(state: RootState, id: string) {
  const element = getElements(state).get(id);
  return canContentBePermanentlyDeleted(element) && !getHasClones(element) && !elementGraphSelector(state)[id];
}

/** Trashes elements in one undo step. Empty ones are deleted outright; what lies in another of them stays in it. */
export const moveElementsToTrash =
  ({ currentBoardId, elementId, elementIds, keepSelection, ...options }: TrashArgs): AppThunk =>
  (dispatch, getState) => {
    const ids = new Set(elementIds ?? (elementId ? [elementId] : []));
    if (!keepSelection) dispatch(releaseWithContents(ids));

    const state = getState();
    const elements = getElements(state);
    const flags = { ...options, transactionId: options.transactionId ?? getGestureTransactionId(state) };
    const [deletedIds, trashedIds] = partition(getOutermostIds(elements, ids), (id) => isDisposable(state, id));

    // Before the moves: these also trash the lines that lose what they join.
    const actions = deletedIds.flatMap((id) => buildDeleteElementAction(elements.get(id), flags) ?? []);
    if (actions.length > 0) dispatch(createBatchAction({ actions }));

    const addedDate = getCurrentTime();
    const moves = trashedIds.map((id) => {
      // A quick note goes into the trash of its own list: in that of the board in view, other editors would see it.
      const boardId = getRootListIdAround(state, elements.get(id)) ?? currentBoardId;
      return { id, location: buildTrashLocation({ currentBoardId: boardId, addedDate }) };
    });
    dispatch(moveElements({ moves, ...flags }));
  };
