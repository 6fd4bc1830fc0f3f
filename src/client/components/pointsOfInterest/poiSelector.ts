import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import {
  boardHierarchicalActivitySelector,
  elementActivityMapSelector,
} from '../../element/activity/boardActivitySelector.ts';
import { getAllComments } from '../../element/comment/store/commentsSelector.ts';
import { getElementFilterData } from '../../element/elementFilter/elementFilterSelector.ts';
import { boardIdToAliasIdsMapSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getActivityPoints, type PointOfInterest, PoiType, toPoints } from './pointsOfInterest.ts';

const getShownBoard = createShallowSelector(getElements, getCurrentBoardId, (elements, boardId) => ({
  elements,
  boardId: boardId ?? '',
}));

const searchPointsSelector = createShallowSelector(getShownBoard, getElementFilterData, (board, filterData) =>
  Object.values(filterData).flatMap(({ elementId, matchCount }) =>
    matchCount > 0 ? toPoints(board, { elementId, poiType: PoiType.search, count: matchCount }) : [],
  ),
);

const activityPointsSelector = createShallowSelector(
  getShownBoard,
  elementActivityMapSelector,
  boardHierarchicalActivitySelector,
  boardIdToAliasIdsMapSelector,
  getAllComments,
  (board, ofElements, ofBoards, aliasIds, comments) =>
    getActivityPoints(board, { ofElements, ofBoards, aliasIds, comments }),
);

/** The points of the current board. */
export const getPointsOfInterest = (state: RootState, poiType: PoiType): readonly PointOfInterest[] =>
  poiType === PoiType.search ? searchPointsSelector(state) : activityPointsSelector(state);
