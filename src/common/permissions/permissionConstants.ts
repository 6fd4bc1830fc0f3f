import { ACCESS_BITS } from './permissionBitsConstants.ts';
import { calculatePermissionValue } from './permissionUtil.ts';

export { ACCESS_BITS };

export const PERMISSION_VALUES = {
  READ_ONLY: calculatePermissionValue({ read: true, write: false, save: false, feedback: false, owner: false }),
  READ_AND_FEEDBACK: calculatePermissionValue({ read: true, write: false, save: false, feedback: true, owner: false }),
  FULL_ACCESS: calculatePermissionValue({ read: true, write: true, save: true, feedback: true, owner: false }),
  OWNER: calculatePermissionValue({ read: true, write: true, save: true, feedback: true, owner: true }),
  SPAM_REMOVAL: -384,
} as const;

export const MIN_TRASH_PERMISSION = ACCESS_BITS.WRITE;

export const PERMISSION_STATES = { VALID: 'VALID', INVALID: 'INVALID', UNKNOWN: 'UNKNOWN' } as const;

/** The query key under which a board's address carries a permission id. */
export const PERMISSION_QUERY_KEY = 'p';
