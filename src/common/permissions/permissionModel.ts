/** One grant by link on one board. */
export type BoardPermission = {
  /** The id that stands in the link's address. */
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
  /** The version of the password that was given. Absent until the right one was. */
  passwordVersion?: number;
};
