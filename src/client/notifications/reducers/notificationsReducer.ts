import { combineSlices } from '../../store/combineSlices.ts';
import { notificationsDataReducer } from './notificationsDataReducer.ts';

export const notificationsReducer = combineSlices({ data: notificationsDataReducer });
