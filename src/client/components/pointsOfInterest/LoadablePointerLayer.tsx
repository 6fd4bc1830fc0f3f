import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { elementActivityMapSelector } from '../../element/activity/boardActivitySelector.ts';
import { getCurrentElementFilterQuery } from '../../element/elementFilter/elementFilterSelector.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { PoiType } from './pointsOfInterest.ts';

const PointerLayer = lazyView(() => import('./pointers/PointerLayer.tsx'), 'PointerLayer');

const getHasActivity = createShallowSelector(elementActivityMapSelector, (map) => Object.keys(map).length > 0);

/** A search has the pointers to itself, and a phone has room for no others. */
function getShownPoiType(state: RootState) {
  if (getCurrentElementFilterQuery(state)) return PoiType.search;
  return getHasActivity(state) && !selectIsMobileAppMode(state) ? PoiType.activity : undefined;
}

export function LoadablePointerLayer({ viewport }: { viewport: HTMLElement }) {
  const poiType = useAppSelector(getShownPoiType);
  return poiType ? <PointerLayer viewport={viewport} poiType={poiType} /> : null;
}
