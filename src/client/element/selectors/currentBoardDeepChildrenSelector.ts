import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getRenderedElements } from '../selection/selectedElementsSelector.ts';
import { getCurrentBoardShownIds } from './currentBoardSelector.ts';
import { getElements } from './elementSelector.ts';

/** All that the current board shows, also in its columns and lists; clones and aliases as they are drawn. */
export const currentBoardDeepChildrenSelector = createShallowSelector(
  getCurrentBoardShownIds,
  getElements,
  (ids, elements) => getRenderedElements(ids ?? [], elements).toArray(),
);
