import { reduceTypeCounts } from '#common/elements/elementCountsUtils.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getElementSummariesSelector, getSelectorsCacheElementCountsMap } from '../../reducers/cache/cacheSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { isAsyncEntityCached } from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { getBoardResource } from '../board/boardSelector.ts';
import { boardVisibleElementGraphSelector, elementGraphSelector } from '../selectors/elementGraphSelector.ts';
import { mapElementCountsToChildCounts } from './containerElementUtil.ts';

type ContainerProps = { element: MaybeElement };

/** The children that a container shows. With a board, these include what lies in its columns. */
function getVisibleChildrenIds(state: RootState, { element }: ContainerProps) {
  const graph = isBoardLike(element) ? boardVisibleElementGraphSelector(state) : elementGraphSelector(state);
  return graph[getLinkedElementId(element) ?? ''];
}

// The types are read from the summaries, which stay the same while elements are edited or moved about a canvas.
const makeLocalStoreContainerElementChildrenTypesSelector = () =>
  createShallowSelector(getVisibleChildrenIds, getElementSummariesSelector, (ids, summaries) => {
    const children = (ids ?? []).map((id) => ({ elementType: summaries.get(id)?.elementType }));
    return mapElementCountsToChildCounts(children.reduce(reduceTypeCounts, {}));
  });

const makeCachedContainerElementChildrenTypesSelector = () =>
  createShallowSelector(
    (state: RootState, { element }: ContainerProps) =>
      getSelectorsCacheElementCountsMap(state)?.[getLinkedElementId(element) ?? ''],
    (counts) => counts && mapElementCountsToChildCounts(counts),
  );

/** The local database's counts lag behind the store's, so they serve only for a board whose contents have left it. */
export function makeContainerElementChildrenTypesSelector() {
  const getLocalCounts = makeLocalStoreContainerElementChildrenTypesSelector();
  const getCachedCounts = makeCachedContainerElementChildrenTypesSelector();

  return (state: RootState, props: ContainerProps) => {
    const isPurged = isAsyncEntityCached(getBoardResource(state, getLinkedElementId(props.element)));
    return isPurged ? getCachedCounts(state, props) : getLocalCounts(state, props);
  };
}
