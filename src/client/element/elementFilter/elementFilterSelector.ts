import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getQuickNotesMatchIds } from '../../workspace/header/workspaceToolsHeader/quickNotes/quickNotesSelector.ts';
import { getCommentsByThread } from '../comment/store/commentsSelector.ts';
import { currentBoardDeepChildrenSelector } from '../selectors/currentBoardDeepChildrenSelector.ts';
import { parentIdMapSelector } from '../selectors/elementGraphSelector.ts';
import type { ElementFilter } from './elementFilterConstants.ts';
import { buildElementFilterData, NO_FILTER_DATA } from './elementFilterDataBuilder.ts';

export const getElementFilter = (state: RootState) => state.get('app').get('elementFilter');

export const getPlainElementFilter = createShallowSelector(getElementFilter, (filter): ElementFilter => filter.toJS());

export const getIsElementFilterActive = (state: RootState) => !getElementFilter(state).isEmpty();
export const getCurrentElementFilterQuery = (state: RootState) => getPlainElementFilter(state).query;
export const getCurrentElementFilterType = (state: RootState) => getPlainElementFilter(state).type;
export const getCurrentElementFilterContext = (state: RootState) => getPlainElementFilter(state).context;

const getActiveFilterData = createShallowSelector(
  getPlainElementFilter,
  (state: RootState) => getCurrentBoard(state),
  currentBoardDeepChildrenSelector,
  getCommentsByThread,
  (elementFilter, currentBoard, currentBoardDeepChildren, threads) =>
    buildElementFilterData({ elementFilter, currentBoard, currentBoardDeepChildren, threads }),
);

/** Without a filter, the board's elements are not even gathered. */
export const getElementFilterData = (state: RootState) =>
  getIsElementFilterActive(state) ? getActiveFilterData(state) : NO_FILTER_DATA;

/** The hits with all that they lie in: a column must stay whole for the hit inside it to be seen. */
const getHitIdsWithAncestors = createShallowSelector(
  getElementFilterData,
  (state: RootState) => getQuickNotesMatchIds(state, getCurrentElementFilterQuery(state)),
  parentIdMapSelector,
  (data, quickNoteIds, parentIds) => {
    const ids = new Set([...Object.keys(data), ...quickNoteIds]);
    for (const id of ids) ids.add(parentIds[id] ?? id);
    return { ids };
  },
);

export const getHasFilterHits = (state: RootState) =>
  getIsElementFilterActive(state) && getHitIdsWithAncestors(state).ids.size > 0;

/** What a search on the current board has found. Nothing without a search. */
export const getSearchHitIds = (state: RootState) =>
  getCurrentElementFilterQuery(state) ? getHitIdsWithAncestors(state).ids : undefined;

/** Whether a search on the current board has not found the element. */
export const getIsElementFilteredOut = (state: RootState, { elementId }: { elementId: string }) =>
  getSearchHitIds(state)?.has(elementId) === false;
