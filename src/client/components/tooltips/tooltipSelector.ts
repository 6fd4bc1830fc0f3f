/*
 * Reads the current tooltip from the app's part of the store. While none is shown, the content is
 * undefined and the timestamp 0.
 */
import type { RootState } from '../../store/storeTypes.ts';

const getTooltip = (state: RootState) => state.get('app').get('tooltip');

export const getActiveTooltipId = (state: RootState) => getTooltip(state).get('id');
export const getTooltipContent = (state: RootState) => getTooltip(state).get('content');
export const getTooltipActiveTimestamp = (state: RootState) => getTooltip(state).get('activeTimestamp');
