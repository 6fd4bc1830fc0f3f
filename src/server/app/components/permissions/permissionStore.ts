import type { BoardPermission } from '#common/permissions/permissionModel.ts';
import type { Database } from '#server/database/database.ts';

export type StoredPermission = Omit<BoardPermission, 'passwordProtected'> & {
  passwordHash: string | null;
  /** Rises with every change of the password, which ends the tokens of the one before. */
  passwordVersion: number;
};

const SELECT = `SELECT id, acl_id AS aclId, board_id AS boardId, value, status,
  password_hash AS passwordHash, password_version AS passwordVersion FROM permissions`;
const SELECT_ACTIVE = `${SELECT} WHERE status = 'ACTIVE'`;

/** The grants by link. */
export function createPermissionStore(db: Database) {
  const changeListeners: (() => void)[] = [];
  const tellListeners = () => {
    for (const listener of changeListeners) listener();
  };
  db.onRollback(tellListeners);

  return {
    /** For whatever is remembered of the permissions. */
    onChange: (listener: () => void) => void changeListeners.push(listener),

    getActive: (id: string) => db.get<StoredPermission>(`${SELECT_ACTIVE} AND id = ?`, id),

    /** A board has one link at most. */
    getActiveOnBoard: (boardId: string) => db.get<StoredPermission>(`${SELECT_ACTIVE} AND board_id = ?`, boardId),

    /** The link that the board has, or had last. */
    getLastOnBoard: (boardId: string) =>
      db.get<StoredPermission>(`${SELECT} WHERE board_id = ? ORDER BY rowid DESC LIMIT 1`, boardId),

    /** A grant counts only together with the entry for its `aclId` in the board's `acl`. */
    save({ id, aclId, boardId, value, status, passwordHash, passwordVersion }: StoredPermission) {
      db.run(
        `INSERT OR REPLACE INTO permissions (id, acl_id, board_id, value, status, password_hash, password_version)
       VALUES (?, ?, ?, ?, ?, ?, ?)`,
        ...[id, aclId, boardId, value, status, passwordHash, passwordVersion],
      );
      tellListeners();
    },
  };
}

export type PermissionStore = ReturnType<typeof createPermissionStore>;
