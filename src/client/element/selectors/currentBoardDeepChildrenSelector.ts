import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getRenderedElements } from '../selection/selectedElementsSelector.ts';
import { boardVisibleElementGraphSelector } from './elementGraphSelector.ts';
import { getElements } from './elementSelector.ts';

const getShownIds = (state: RootState) => boardVisibleElementGraphSelector(state)[getCurrentBoardId(state) ?? ''];

/** All that the current board shows, the contents of its columns and lists included; clones and aliases as they are drawn. */
export const currentBoardDeepChildrenSelector = createShallowSelector(getShownIds, getElements, (ids, elements) =>
  getRenderedElements(ids ?? [], elements).toArray(),
);
