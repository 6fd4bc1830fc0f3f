import { compact, groupBy } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { DEFAULT_CANVAS_ORIGIN } from '#common/elements/utils/elementPositionUtils.ts';
import { getCanvasOrigin, getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { asPoint, scale } from '#common/maths/geometry/point.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoard, getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getElementSummariesSelector } from '../../reducers/cache/cacheSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { boardVisibleElementGraphSelector, elementGraphSelector } from './elementGraphSelector.ts';
import { getElements } from './elementSelector.ts';

export const getCurrentBoardChildIds = (state: RootState) =>
  elementGraphSelector(state)[getCurrentBoardId(state) ?? ''];

/** The ids of all that the board shows, also in its columns and lists. */
export const getCurrentBoardShownIds = (state: RootState) =>
  boardVisibleElementGraphSelector(state)[getCurrentBoardId(state) ?? ''];

/** The board's elements by section. They stay the same until something comes, goes or changes its section. */
const getCurrentBoardSections = createShallowSelector(
  getElementSummariesSelector,
  getCurrentBoardChildIds,
  (summaries, childIds = []) => groupBy(childIds, (id) => summaries.get(id)?.location.section ?? ''),
);

const createSectionSelector = (section: BoardSection) =>
  createShallowSelector(
    getElements,
    (state: RootState) => getCurrentBoardSections(state)[section],
    (elements, ids = []) => compact(ids.map((id) => elements.get(id))),
  );

/** The elements on the canvas, in no particular order. */
export const getCurrentBoardCanvasElements = createSectionSelector(BoardSection.CANVAS);
export const getCurrentBoardInboxElements = createSectionSelector(BoardSection.INBOX);

export const getCurrentBoardCanvasElementIds = createShallowSelector(getCurrentBoardCanvasElements, getElementIds);

export const getCurrentBoardCanvasOrigin = createShallowSelector(
  (state: RootState) => getCurrentBoard(state),
  (board) => asPoint(getCanvasOrigin(board) ?? DEFAULT_CANVAS_ORIGIN),
);

export const getCurrentBoardCanvasOriginPx = createShallowSelector(
  getCurrentBoardCanvasOrigin,
  globalGridSizeSelector,
  (origin, gridSize) => scale(gridSize, origin),
);
