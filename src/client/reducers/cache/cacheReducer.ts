import {
  type ElementSummaries,
  initialElementSummariesState,
} from '../../element/summaries/elementSummariesReducer.ts';
import { combineSlices } from '../../store/combineSlices.ts';
import { deepChildrenModCacheReducer } from './deepChildrenModCacheReducer.ts';
import { selectorsCacheReducer } from './selectorsCacheReducer.ts';

export const cacheReducer = combineSlices({
  deepChildrenMod: deepChildrenModCacheReducer,
  selectors: selectorsCacheReducer,
  // Follows the element records, which no slice can see: `wrappedElementSummariesReducer` keeps it up to date.
  elementSummaries: (state: ElementSummaries = initialElementSummariesState) => state,
});
