import { ElementType } from '#common/elements/elementTypes.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { LoadableCommentThreadContainer } from './comment/loadableCommentViews.ts';
import { boardVisibleElementGraphSelector } from './selectors/elementGraphSelector.ts';
import { getElements } from './selectors/elementSelector.ts';
import { LoadableTableContainer } from './table/loadableTableViews.ts';
import { LoadableTaskListContainer } from './taskList/loadableTaskViews.ts';

const VIEWS = {
  [ElementType.TASK_LIST_TYPE]: LoadableTaskListContainer,
  [ElementType.TABLE_TYPE]: LoadableTableContainer,
  [ElementType.COMMENT_THREAD_TYPE]: LoadableCommentThreadContainer,
};

/**
 * Fetches the views that most boards need besides notes, of which a guest's browser has none yet. On a weak line the
 * board is there before the scripts, and only those are fetched that it needs.
 */
export const preloadGuestViews =
  (boardId: string): AppThunk<Promise<unknown>> =>
  (_dispatch, getState) => {
    const elements = getElements(getState());
    const shownIds = boardVisibleElementGraphSelector(getState())[boardId];
    const shownTypes = shownIds?.map((id) => getElementType(elements.get(id)));
    const needed = Object.entries(VIEWS).filter(([type]) => shownTypes?.some((shown) => shown === type) ?? true);
    return Promise.all(needed.map(([, view]) => view.preload()));
  };
