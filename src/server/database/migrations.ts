/** A database remembers how many of these it has run. Add to the end; never change one that has been released. */
export const MIGRATIONS: readonly string[] = [
  `CREATE TABLE counters (name TEXT PRIMARY KEY, value INTEGER NOT NULL) STRICT;

   CREATE TABLE users (id TEXT PRIMARY KEY, email TEXT UNIQUE, password_hash TEXT, record TEXT NOT NULL) STRICT;

   CREATE TABLE sessions (
     sid TEXT PRIMARY KEY, user_id TEXT NOT NULL, device_id TEXT,
     created_at INTEGER NOT NULL, last_seen INTEGER NOT NULL, ip TEXT, user_agent TEXT
   ) STRICT;
   CREATE INDEX sessions_by_user ON sessions (user_id);

   CREATE TABLE account_activity (
     id TEXT PRIMARY KEY, user_id TEXT NOT NULL, activity_type TEXT NOT NULL,
     timestamp INTEGER NOT NULL, ip TEXT, user_agent TEXT, details TEXT NOT NULL
   ) STRICT;
   CREATE INDEX account_activity_by_user ON account_activity (user_id, timestamp);`,

  `CREATE TABLE elements (
     id TEXT PRIMARY KEY, element_type TEXT NOT NULL, parent_id TEXT, board_id TEXT,
     state TEXT NOT NULL, link_to TEXT, changed_at INTEGER NOT NULL, record TEXT NOT NULL
   ) STRICT;
   CREATE INDEX elements_by_board ON elements (board_id, element_type);
   CREATE INDEX elements_by_parent ON elements (parent_id);
   CREATE INDEX elements_by_link ON elements (link_to) WHERE link_to IS NOT NULL;

   CREATE TABLE departures (
     board_id TEXT NOT NULL, element_id TEXT NOT NULL, left_at INTEGER NOT NULL, PRIMARY KEY (board_id, element_id)
   ) STRICT, WITHOUT ROWID;

   CREATE TABLE acl_entries (
     board_id TEXT NOT NULL, acl_id TEXT NOT NULL, value INTEGER NOT NULL, PRIMARY KEY (board_id, acl_id)
   ) STRICT, WITHOUT ROWID;
   CREATE INDEX acl_entries_by_holder ON acl_entries (acl_id);

   CREATE TABLE permissions (
     id TEXT PRIMARY KEY, acl_id TEXT NOT NULL, board_id TEXT NOT NULL, value INTEGER NOT NULL,
     status TEXT NOT NULL, password_hash TEXT, password_version INTEGER NOT NULL DEFAULT 0
   ) STRICT;

   CREATE TABLE board_history (
     user_id TEXT NOT NULL, board_id TEXT NOT NULL, last_view INTEGER, last_edit INTEGER,
     view_count INTEGER NOT NULL DEFAULT 0, permission_id TEXT, PRIMARY KEY (user_id, board_id)
   ) STRICT, WITHOUT ROWID;`,

  `CREATE TABLE emissions (
     user_id TEXT NOT NULL, id TEXT NOT NULL, received_at INTEGER NOT NULL, PRIMARY KEY (user_id, id)
   ) STRICT, WITHOUT ROWID;`,

  `CREATE TABLE deleted_contents (element_id TEXT PRIMARY KEY, deleted_with TEXT NOT NULL, section TEXT NOT NULL) STRICT;
   CREATE INDEX deleted_contents_by_container ON deleted_contents (deleted_with);`,

  `ALTER TABLE users ADD COLUMN invited_email TEXT;
   CREATE UNIQUE INDEX users_by_invited_email ON users (invited_email);

   CREATE TABLE account_codes (
     hash TEXT PRIMARY KEY, kind TEXT NOT NULL, user_id TEXT NOT NULL, email TEXT NOT NULL, created_at INTEGER NOT NULL
   ) STRICT;
   CREATE INDEX account_codes_by_user ON account_codes (user_id);

   CREATE TABLE sent_invites (user_id TEXT NOT NULL, sent_at INTEGER NOT NULL, count INTEGER NOT NULL) STRICT;
   CREATE TABLE outbox (id INTEGER PRIMARY KEY, record TEXT NOT NULL) STRICT;`,
];
