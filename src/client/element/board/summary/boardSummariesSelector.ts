import type { RootState } from '#client/store/storeTypes.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';

const getSlice = (state: RootState) => state.get('app').get('boardSummaries');

export const getBoardSummariesFetched = (state: RootState) => getSlice(state).fetched;

export const getBoardSummariesMapSelector = (state: RootState) => getSlice(state).summaries;

export const getBoardSummariesArraySelector = createShallowSelector(getBoardSummariesMapSelector, (summaries) =>
  Object.values(summaries),
);
