export const MEASUREMENT_SET = 'MEASUREMENT_SET';
export const MEASUREMENT_REMOVE = 'MEASUREMENT_REMOVE';

/** Collected and applied together, so that one draw of many elements notifies the subscribers once. */
export const BULK_MEASUREMENT_ACTIONS = [MEASUREMENT_SET, MEASUREMENT_REMOVE];
