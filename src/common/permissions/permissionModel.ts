/** One grant by link on one board. */
export type BoardPermission = {
  /** Stands in the link's address. */
  id: string;
  /** The key of the grant in the board's `acl`. */
  aclId: string;
  boardId: string;
  value: number;
  status: 'ACTIVE' | 'REVOKED';
  passwordProtected?: boolean;
};

/** What a permission token says. */
export type PermissionTokenClaims = {
  permissionId: string;
  aclId: string;
  boardId: string;
  /** Only after the right password was given. */
  passwordVersion?: number;
};
