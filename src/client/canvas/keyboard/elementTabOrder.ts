import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getCollapsed, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { isBoardLike, isColumn } from '#common/elements/utils/elementTypeUtils.ts';
import { inReadingOrder } from '#common/elements/utils/readingOrder.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import {
  getCurrentBoardCanvasElements,
  getCurrentBoardInboxElements,
} from '../../element/selectors/currentBoardSelector.ts';
import { elementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getClipboardCutIds } from '../../workspace/clipboard/clipboardSelectors.ts';

type Elements = readonly ImQVElement[];

/** What stands in a column or a to-do list follows it. Cut elements are out of sight. */
const createTabOrder = (getShown: (state: RootState) => Elements, inOrder: (elements: Elements) => Elements) =>
  createShallowSelector(
    getShown,
    getElements,
    elementGraphSelector,
    getClipboardCutIds,
    (shown, elements, graph, cut) => {
      const withContents = (element: ImQVElement): string[] => {
        const id = getElementId(element) ?? '';
        if (cut.has(id)) return [];
        const isClosed = isBoardLike(element) || (isColumn(element) && getCollapsed(element));
        const inside = (!isClosed && graph[id]) || [];
        const held = inside
          .flatMap((childId) => elements.get(childId) ?? [])
          .filter((child) => !isElementOnCanvas(child));
        return [id, ...held.sort(sortByScoreProperty).flatMap(withContents)];
      };
      return inOrder(shown).flatMap(withContents);
    },
  );

/** All elements that the canvas shows, in reading order. */
export const getTabOrder = createTabOrder(getCurrentBoardCanvasElements, inReadingOrder);

export const getInboxTabOrder = createTabOrder(getCurrentBoardInboxElements, (elements) =>
  elements.toSorted(sortByScoreProperty),
);
