import { localElementsReducer } from '../element/local/localElementsReducer.ts';
import { combineSlices } from '../store/combineSlices.ts';

/** State that never leaves this client. */
export const localReducer = combineSlices({
  elements: localElementsReducer,
});
