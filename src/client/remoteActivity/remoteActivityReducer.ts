import { combineSlices } from '../store/combineSlices.ts';
import { selectedElementsReducer } from './selectedElementsReducer.ts';

export const remoteActivityReducer = combineSlices({ selectedElements: selectedElementsReducer });
