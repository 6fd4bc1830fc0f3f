import { commentsLoad } from '#common/comments/commentActions.ts';
import { getContent, getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { elementsPurge, loadElements } from '../../../../element/actions/elementLoadActions.ts';
import { moveElements } from '../../../../element/actions/elementMoveActions.ts';
import { toIds } from '../../../../element/dnd/draggedElements.ts';
import { rebaseFetchedElements } from '../../../../element/rebaseFetchedElements.ts';
import { releaseElements, selectOnlyElements } from '../../../../element/selection/selectionActions.ts';
import { getElements } from '../../../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../../../store/storeTypes.ts';
import { extractErrorDetailsForAction } from '../../../../utils/errorUtil.ts';
import { asyncResource } from '../../../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../../../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { waitForEditsSaved } from '../../../../utils/socket/saveCheck.ts';
import { getGestureTransactionId } from '../../../../utils/undoRedo/undoRedoSelector.ts';
import { getPasteLocations } from '../../../clipboard/pastePlacement.ts';
import {
  TRASH_CLEAR_COMPLETE,
  TRASH_CLEAR_FAILED,
  TRASH_CLEAR_START,
  TRASH_TABS,
  type TrashTab,
} from '../trashConstants.ts';
import { getTrashedElements, getTrashResource } from './trashSelector.ts';
import { emptyTrashService, fetchTrashService } from './trashService.ts';

const SAVE_TIME_LIMIT = 8 * SECOND;

/** Until its move has been answered, what was restored still lies in the service's trash. */
const requireEditsSaved = (): AppThunk<Promise<void>> => async (dispatch) => {
  if (!(await dispatch(waitForEditsSaved(SAVE_TIME_LIMIT)))) throw new Error('Some edits have not been saved yet.');
};

/** Always asks: the trash spans boards of whose changes this window does not hear. */
export const fetchTrash =
  ({ tab, before }: { tab: TrashTab; before?: number }): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    async function fetchPage(_ids: string[], isAbandoned: () => boolean) {
      await dispatch(requireEditsSaved());
      const heldBefore = getElements(getState());
      const page = await fetchTrashService({ before, otherUsers: tab === TRASH_TABS.OTHERS });
      if (isAbandoned()) return undefined;

      const { elements, comments, hasMore, hasOlderTrash, earliestTimestamp } = page;
      if (Object.keys(comments).length > 0) dispatch(commentsLoad({ comments }));
      dispatch(loadElements(rebaseFetchedElements(elements, heldBefore, getElements(getState()))));
      return { hasMore, hasOlderTrash, earliestTimestamp };
    }
    return dispatch(asyncResource(AsyncResourceType.trash, tab, true)(fetchPage));
  };

export const fetchNextPageOfTrash =
  ({ tab }: { tab: TrashTab }): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const meta = getTrashResource(getState(), tab)?.meta;
    if (meta?.hasMore) await dispatch(fetchTrash({ tab, before: meta.earliestTimestamp }));
  };

/** Answers whether it worked. */
export const emptyTrash = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const emptiedIds = new Set(toIds(getTrashedElements(getState(), TRASH_TABS.PERSONAL)));
  dispatch({ type: TRASH_CLEAR_START });
  try {
    await dispatch(requireEditsSaved());
    await emptyTrashService();
  } catch (error) {
    dispatch({ type: TRASH_CLEAR_FAILED, error: extractErrorDetailsForAction(error) });
    return false;
  }

  const ids = toIds(getTrashedElements(getState(), TRASH_TABS.PERSONAL)).filter((id) => emptiedIds.has(id));
  const boardIds = ids.filter((id) => isBoard(getElements(getState()).get(id)));
  dispatch(releaseElements(ids));
  dispatch(elementsPurge(ids, boardIds));
  dispatch({ type: TRASH_CLEAR_COMPLETE });
  return true;
};

/** Puts a trashed element into the middle of the view, for those who would rather not drag. */
export const restoreElement =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const element = getElements(getState()).get(id);
    const elementType = getElementType(element);
    if (!elementType) return;

    const [location] = dispatch(getPasteLocations({ elements: [{ elementType, content: getContent(element) }] }));
    if (!location) return;
    const transactionId = getGestureTransactionId(getState());
    dispatch(moveElements({ moves: [{ id, location }], transactionId }));
    dispatch(selectOnlyElements({ ids: [id], transactionId }));
  };
