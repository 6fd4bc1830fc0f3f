import { memoize } from 'es-toolkit';
import { elementContainsSearchQuery } from '#client/components/search/contentSearch/elementContainsSearchQuery.ts';
import { getAllComments, getCommentsByThread } from '#client/element/comment/store/commentsSelector.ts';
import { getChildElements } from '#client/element/dnd/draggedElements.ts';
import { elementGraphSelector } from '#client/element/selectors/elementGraphSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { AsyncResourceType } from '#client/utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '#client/utils/services/http/asyncResource/asyncResourceSelector.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId, getParentId, getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { elementIsInterestingForTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { isEditorByName } from '#common/permissions/permissionResolver.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import { createDeepSelector, createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getStartOfDay } from '#common/utils/timeUtil.ts';
import { TRASH_TABS, type TrashTab } from '../trashConstants.ts';

/** `day` is the time at which the day of the deletion began. */
export type TrashEntry = { elementId: string; day: number };

export const getAddedDate = (element: ImQVElement) => getPosition(element)?.addedDate ?? 0;

/** What a query finds is fetched in pages of its own. */
export const getTrashListId = (tab: TrashTab, query?: string) => (query ? `${tab} ${query}` : tab);

export const getTrashResource = (state: RootState, tab: TrashTab, query?: string) =>
  getAsyncResourceEntityState(state, AsyncResourceType.trash, getTrashListId(tab, query));

export const getIsClearingTrash = (state: RootState) =>
  Boolean(getTrashResource(state, TRASH_TABS.PERSONAL)?.meta?.clearing);

/**
 * Only the service says who trashed an element, so one without a name was trashed here. What others have thrown away is
 * for the editors by name.
 */
export const getTrashedElements = createShallowSelector(
  getElements,
  getCurrentUserId,
  (_state: RootState, tab: TrashTab) => tab,
  (elements, userId, tab) => {
    const isEditor = memoize((trashId: string) => isEditorByName((id) => elements.get(id), trashId, userId));
    return [...elements.values()].filter(isElementInTrashSection).filter((element) => {
      const isOwn = (getPosition(element)?.addedBy ?? userId) === userId;
      return tab === TRASH_TABS.PERSONAL ? isOwn : !isOwn && isEditor(getParentId(element) ?? '');
    });
  },
);

/** The store may hold elements older than the pages fetched. Those wait for their page, or the list would have gaps. */
function getEarliestListedTime(state: RootState, tab: TrashTab) {
  const meta = getTrashResource(state, tab)?.meta;
  return (meta?.hasMore && meta.earliestTimestamp) || -Infinity;
}

const createListSelector = (getEarliestTime: (state: RootState, tab: TrashTab) => number) => {
  const getListedElements = createShallowSelector(
    getTrashedElements,
    getEarliestTime,
    elementGraphSelector,
    getAllComments,
    (trashed, earliest, graph, comments) => {
      const threadIds = new Set(Object.values(comments).map(({ threadId }) => threadId));
      return trashed
        .filter((element) => {
          const id = getElementId(element) ?? '';
          const contents = { hasChildren: Boolean(graph[id]?.length), hasComments: threadIds.has(id) };
          return getAddedDate(element) >= earliest && elementIsInterestingForTrash(element, contents);
        })
        .sort((a, b) => getAddedDate(b) - getAddedDate(a));
    },
  );

  return createDeepSelector(getListedElements, (elements): TrashEntry[] =>
    elements.map((element) => ({
      elementId: getElementId(element) ?? '',
      day: getStartOfDay(getAddedDate(element)).getTime(),
    })),
  );
};

/** Newest first. */
export const getTrashEntries = createListSelector(getEarliestListedTime);
/** A search shows whatever it finds, however old that is. */
export const getSearchedTrashEntries = createListSelector(() => -Infinity);

/** A column counts for what lies in it. */
export function findTrashEntries(state: RootState, entries: TrashEntry[], query: string) {
  const contains = elementContainsSearchQuery({
    queryRegEx: getQueryRegex(query, QueryMatchMode.PHRASE),
    threads: getCommentsByThread(state),
  });
  const isFound = (element: ImQVElement): boolean =>
    contains(element) || [...getChildElements(state, getElementId(element))].some(isFound);
  return entries.filter(({ elementId }) => {
    const element = getElements(state).get(elementId);
    return element && isFound(element);
  });
}
