import { ACCESS_BITS } from './permissionBitsConstants.ts';

/** A sum of `ACCESS_BITS`. Any negative value blocks; an absent one holds nothing. */
export type PermissionValue = number | null | undefined;
type PermissionTest = (value: PermissionValue) => boolean;
type PermissionFlags = { read?: boolean; write?: boolean; save?: boolean; feedback?: boolean; owner?: boolean };

const PUBLIC_ACL_ID_REGEX = /^p_[A-Za-z0-9]{14}$/;

export const isPublicAclId = (id: string | null | undefined) => PUBLIC_ACL_ID_REGEX.test(id ?? '');

export const isAccessDenied: PermissionTest = (value) => (value ?? 0) <= 0;
export const isBlocked: PermissionTest = (value) => (value ?? 0) < 0;

/** Whether the value holds every bit of the mask. Given the mask alone, it answers with that test. */
export function hasPermission(mask: number): PermissionTest;
export function hasPermission(mask: number, value: PermissionValue): boolean;
export function hasPermission(mask: number, ...values: PermissionValue[]) {
  const test: PermissionTest = (value) =>
    isBlocked(value) ? mask === ACCESS_BITS.BLOCKED : ((value ?? 0) & mask) === mask;
  // The values are counted, because an absent value is a value too and must not yield the (truthy) test.
  return values.length === 0 ? test : test(values[0]);
}

export const canRead = hasPermission(ACCESS_BITS.READ);
export const canWrite = hasPermission(ACCESS_BITS.WRITE);
export const canSave = hasPermission(ACCESS_BITS.SAVE);
export const canGiveFeedback = hasPermission(ACCESS_BITS.FEEDBACK);
export const canReact = (permissions?: PermissionValue) => canWrite(permissions) || canGiveFeedback(permissions);
export const canEditPermissions = hasPermission(ACCESS_BITS.PERMISSIONS);
export const isOwner = hasPermission(ACCESS_BITS.OWNER);

export const isReadOnly: PermissionTest = (value) => canRead(value) && !canWrite(value) && !canGiveFeedback(value);

export const isFullAccess: PermissionTest = (value) =>
  canRead(value) && canGiveFeedback(value) && canWrite(value) && canSave(value);

export const isFeedbackOnlyAccess: PermissionTest = (value) =>
  canRead(value) && canGiveFeedback(value) && !canWrite(value) && !canSave(value);

export const calculatePermissionValue = ({
  read = true,
  write = true,
  save = true,
  feedback = true,
  owner = false,
}: PermissionFlags) =>
  (read ? ACCESS_BITS.READ : 0) |
  (write ? ACCESS_BITS.WRITE : 0) |
  (save ? ACCESS_BITS.SAVE : 0) |
  (feedback ? ACCESS_BITS.FEEDBACK : 0) |
  (owner ? ACCESS_BITS.OWNER : 0);

export const permissionNameList = (value: PermissionValue) =>
  Object.entries(ACCESS_BITS)
    .filter(([, bit]) => hasPermission(bit, value))
    .map(([name]) => name);
