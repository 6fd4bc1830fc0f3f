import { commentThreadActivityReducer } from '../element/comment/store/commentThreadActivityReducer.ts';
import { combineSlices } from '../store/combineSlices.ts';
import { selectedElementsReducer } from './selectedElementsReducer.ts';

export const remoteActivityReducer = combineSlices({
  selectedElements: selectedElementsReducer,
  commentThreads: commentThreadActivityReducer,
});
