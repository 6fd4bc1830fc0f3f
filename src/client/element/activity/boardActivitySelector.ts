/*
 * Derives all activity marks from the notifications in two steps. `elementActivityMapSelector`
 * gives each element, comment and board its own entry, and `boardHierarchicalActivitySelector`
 * adds these up along the parents of each board. Views read the first map for elements and
 * comments and the second for boards, through selectors that a factory makes for each of them.
 */
import { compact, sumBy } from 'es-toolkit';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { createDeepSelector, createShallowSelector } from '#common/utils/selectorFactories.ts';
import { areBoardHierarchiesInitialised } from '../../app/initialisation/initialisationSelector.ts';
import { getCurrentBoardIdFromState } from '../../currentBoard/currentBoardIdSelector.ts';
import { getInboxElementIds } from '../../inbox/inboxSelector.ts';
import { getNotifications } from '../../notifications/notificationsSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getNavigationHistory } from '../../user/navigationHistory/navigationHistorySelector.ts';
import {
  aliasIdToPhysicalIdMapSelector,
  fullVirtualBoardParentGraphSelector,
} from '../selectors/elementGraphSelector.ts';
import { buildElementActivityMap } from './buildElementActivityMap.ts';
import { buildHierarchicalActivityMap, getChangeCount, mergeCommentActivityEntries } from './elementActivityUtils.ts';

export const elementActivityMapSelector = createDeepSelector(
  getNotifications,
  getNavigationHistory,
  getCurrentBoardIdFromState,
  buildElementActivityMap,
);

export const boardHierarchicalActivitySelector = createDeepSelector(
  elementActivityMapSelector,
  fullVirtualBoardParentGraphSelector,
  buildHierarchicalActivityMap,
);

/**
 * Holds the notifications behind the current board's sum, those of the boards below it included.
 * The list is empty when no board is open or nothing is new.
 */
export const currentBoardObservedNotificationIdsSelector = createShallowSelector(
  getCurrentBoardIdFromState,
  boardHierarchicalActivitySelector,
  (boardId, boards) => boards[boardId ?? '']?.notificationIds ?? [],
);

/**
 * The hierarchical sum comes first because a board's entry in `elements` leaves out the boards
 * below it. The linked board is tried last, for an alias without an entry of its own. A board with
 * 3 changes, a note with news and a note without any make 4.
 */
export const currentBoardInboxActivityCountSelector = createShallowSelector(
  getInboxElementIds,
  aliasIdToPhysicalIdMapSelector,
  elementActivityMapSelector,
  boardHierarchicalActivitySelector,
  (ids, linkedIds, elements, boards) =>
    sumBy(compact(ids.map((id) => boards[id] ?? elements[id] ?? boards[linkedIds[id] ?? ''])), getChangeCount),
);

/**
 * For a board this is its own news and that of its contents, without the boards below.
 */
export const getElementActivity = (state: RootState, { elementId }: { elementId: string }) =>
  elementActivityMapSelector(state)[elementId];

// Each view makes its own copy of these selectors, so that it is redrawn only when its own entry changes.

export const individualElementActivitySelector = () => createDeepSelector(getElementActivity, (entry) => entry);

/** The activity on a board. An alias has that of the board it shows. */
export const individualBoardActivitySelector = () =>
  createDeepSelector(
    boardHierarchicalActivitySelector,
    (_state: RootState, { element }: { element: MaybeElement }) => getLinkedElementId(element),
    (boards, boardId) => boards[boardId ?? ''],
  );

/**
 * Comments show no activity until the board hierarchies are initialised.
 */
export const individualCommentActivitySelector = () =>
  createDeepSelector(
    areBoardHierarchiesInitialised,
    elementActivityMapSelector,
    (_state: RootState, { _id }: { _id: string }) => _id,
    (isInitialised, activity, commentId) => (isInitialised ? activity[commentId] : undefined),
  );

/**
 * One entry for a whole thread, or none if no comment in it has news.
 */
export const individualCommentThreadActivitySelector = () =>
  createDeepSelector(
    areBoardHierarchiesInitialised,
    elementActivityMapSelector,
    (_state: RootState, { commentIds }: { commentIds: readonly string[] }) => commentIds,
    (isInitialised, activity, commentIds) => {
      const entries = isInitialised ? compact(commentIds.map((id) => activity[id])) : [];
      // Without a start value a single entry comes back as it is and keeps its type; from two on
      // the result is a COMMENT.
      return entries.length > 0 ? entries.reduce(mergeCommentActivityEntries) : undefined;
    },
  );
