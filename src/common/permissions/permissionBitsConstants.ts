/** The order of the keys is the order in which `permissionNameList` names them. */
export const ACCESS_BITS = {
  READ: 1,
  WRITE: 2,
  SAVE: 4,
  // The bit has two names: whoever may save may also change the access of others.
  PERMISSIONS: 4,
  FEEDBACK: 8,
  OWNER: 16,
  BLOCKED: 1 << 31,
} as const;
