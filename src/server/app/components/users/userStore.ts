import type { ApplicationPlatform } from '#common/platform/platformTypes.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import type { Database } from '#server/database/database.ts';

/** What is kept of a user. The password's hash stands beside the record, so that no answer can carry it. */
export type StoredUser = Omit<UserRecord, 'clientId' | 'clientTick' | 'experiments'> & {
  isLocked?: boolean;
  /** The address to which the last email could not be sent. */
  refusedEmail?: string;
  /** Where the sign-up came from. */
  acquisition?: { utm?: Record<string, unknown>; referrerCode?: string };
};

type UserRow = { record: string };

const parseUser = (row: UserRow | undefined): StoredUser | undefined => row && JSON.parse(row.record);

/** An invitation does not take its address: an account may hold the same one until it has verified it. */
function toColumns(user: Partial<StoredUser>) {
  const { email = null, isInvited } = user;
  return [isInvited ? null : email, isInvited ? email : null, JSON.stringify(user)];
}

export function createUserStore(db: Database) {
  const get = (id: string) => parseUser(db.get('SELECT record FROM users WHERE id = ?', id));

  /** Each given key is replaced whole. */
  function update(id: string, changes: Partial<StoredUser>) {
    const user = { ...get(id), ...changes };
    db.run('UPDATE users SET email = ?, invited_email = ?, record = ? WHERE id = ?', ...toColumns(user), id);
  }

  const notedPlatforms = new Set<string>();

  return {
    get,
    update,

    /** Called for each new element, so it looks only once whether the record names the platform already. */
    notePlatform(id: string, platform: ApplicationPlatform) {
      const key = `${id} ${platform}`;
      if (notedPlatforms.has(key)) return;
      notedPlatforms.add(key);
      const { usedPlatforms = [] } = get(id) ?? {};
      if (!usedPlatforms.includes(platform)) update(id, { usedPlatforms: [...usedPlatforms, platform] });
    },

    /** Accounts only, not people who are merely invited. */
    getByEmail: (email: string) => parseUser(db.get('SELECT record FROM users WHERE email = ?', email.toLowerCase())),

    /** Remembers whether an email has reached the address, for those who have invited somebody by it. */
    noteMail(email: string, isRefused: boolean) {
      const rows = db.all<UserRow>('SELECT record FROM users WHERE email = ?1 OR invited_email = ?1', email);
      for (const { _id, refusedEmail } of rows.flatMap((row) => parseUser(row) ?? []))
        if (isRefused !== (refusedEmail === email)) update(_id, { refusedEmail: isRefused ? email : undefined });
    },

    getInvited: (email: string) => parseUser(db.get('SELECT record FROM users WHERE invited_email = ?', email)),

    /** By a part of the address or the name, newest first. */
    search: (part: string, limit: number) =>
      db
        .all<UserRow>(
          `SELECT /* goes through all */ record FROM readable_users
           WHERE instr(coalesce(email, invited_email), lower(?1)) OR instr(lower(record ->> '$.name.displayName'), lower(?1))
           ORDER BY id DESC LIMIT ?2`,
          ...[part, limit],
        )
        .flatMap((row) => parseUser(row) ?? []),

    getStaff: () =>
      db
        .all<UserRow>(
          `SELECT /* goes through all */ record FROM readable_users WHERE record ->> 'role' IN ('ADMIN', 'STAFF') ORDER BY email`,
        )
        .flatMap((row) => parseUser(row) ?? []),

    getPasswordHash: (id: string) =>
      db.get<{ hash: string | null }>('SELECT password_hash AS hash FROM users WHERE id = ?', id)?.hash ?? undefined,

    setPasswordHash(id: string, hash: string) {
      db.run('UPDATE users SET password_hash = ? WHERE id = ?', hash, id);
    },

    add(user: StoredUser) {
      db.run('INSERT INTO users (id, email, invited_email, record) VALUES (?, ?, ?, ?)', user._id, ...toColumns(user));
    },

    /** Leaves only the id, by which boards and comments name the user. */
    anonymise(id: string) {
      const record = JSON.stringify({ _id: id, isRegistered: false } satisfies StoredUser);
      db.run('UPDATE users SET email = NULL, password_hash = NULL, record = ? WHERE id = ?', record, id);
    },

    remove(id: string) {
      db.run('DELETE FROM users WHERE id = ?', id);
    },

    /** The user's contacts, each with the number of boards whose access list names both. */
    getShareCounts: (userId: string) =>
      new Map(
        db
          .all<{ id: string; count: number }>(
            `SELECT users.id, count(*) AS count FROM acl_entries own
             JOIN acl_entries other ON other.board_id = own.board_id AND other.acl_id != own.acl_id AND other.value > 0
             JOIN users ON users.id = other.acl_id
             JOIN elements ON elements.id = own.board_id AND elements.state != 'DELETED'
             WHERE own.acl_id = ? AND own.value > 0 GROUP BY users.id`,
            userId,
          )
          .map(({ id, count }) => [id, count]),
      ),
  };
}
