/*
 * Reads single fields of navigation records. Each getter is `prop` with only the field name filled
 * in, which leaves a function that waits for the record.
 */
import { prop } from '../utils/immutableHelper.ts';

export const getUserNavigationUserId = prop<string>('userId');
export const getUserNavigationElementId = prop<string>('elementId');
export const getUserNavigationPermissionId = prop<string>('permissionId');
export const getUserNavigationLastViewTimestamp = prop<number>('lastView');
export const getUserNavigationLastEditTimestamp = prop<number>('lastEdit');
export const getUserNavigationViewCount = prop<number>('viewCount');
export const getGuestNavigationDeviceId = prop<string>('deviceId');
