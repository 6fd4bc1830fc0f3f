/** Where the content of each canvas begins, in whole grid units. Of a line, only the free ends have places of their own. */
const CANVAS_CORNERS = `
  CREATE VIEW canvas_corners AS
    SELECT parent_id AS board_id,
      CAST(floor(min(
        coalesce(record ->> '$.location.position.x', 0) + coalesce(record ->> (edge.value || '.x'), 0)
      )) AS INTEGER) AS x,
      CAST(floor(min(
        coalesce(record ->> '$.location.position.y', 0) + coalesce(record ->> (edge.value || '.y'), 0)
      )) AS INTEGER) AS y
    FROM elements, json_each(CASE
      WHEN NOT json_valid(record) OR record ->> '$.location.section' IS NOT 'CANVAS' THEN '[]'
      WHEN element_type = 'LINE' THEN '["$.content.start", "$.content.end"]'
      ELSE '[null]' END) AS edge
    WHERE state = 'PRESENT' AND record ->> (edge.value || '.elementId') IS NULL
    GROUP BY parent_id;`;

/**
 * A database remembers how many of these it has run. Add to the end; never change one that has been released. A step that
 * looks into records asks `json_valid` first: an old one that SQLite cannot read would keep the service from starting.
 */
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

  `CREATE TABLE guest_views (
     board_id TEXT NOT NULL, device_id TEXT NOT NULL, last_view INTEGER NOT NULL, view_count INTEGER NOT NULL,
     PRIMARY KEY (board_id, device_id)
   ) STRICT, WITHOUT ROWID;
   CREATE INDEX board_history_by_board ON board_history (board_id);
   CREATE INDEX permissions_by_board ON permissions (board_id);`,

  `CREATE TABLE comments (id TEXT PRIMARY KEY, thread_id TEXT NOT NULL, deleted INTEGER NOT NULL, record TEXT NOT NULL) STRICT;
   CREATE INDEX comments_by_thread ON comments (thread_id);`,

  `CREATE TABLE stored_files (
     id TEXT PRIMARY KEY, content_type TEXT NOT NULL, size INTEGER NOT NULL, created_at INTEGER NOT NULL
   ) STRICT, WITHOUT ROWID;`,

  `CREATE INDEX elements_in_trash ON elements (state) WHERE state = 'TRASHED';`,

  `CREATE TABLE content_reports (id TEXT PRIMARY KEY, reported_at INTEGER NOT NULL UNIQUE, record TEXT NOT NULL) STRICT;`,

  `CREATE TABLE search_texts (element_id TEXT PRIMARY KEY, folded TEXT NOT NULL, texts TEXT NOT NULL) STRICT;
   CREATE TABLE search_pending (element_id TEXT PRIMARY KEY) STRICT, WITHOUT ROWID;
   INSERT INTO search_pending SELECT id FROM elements;

   CREATE TRIGGER search_element_written AFTER INSERT ON elements
     BEGIN INSERT INTO search_pending VALUES (new.id) ON CONFLICT DO NOTHING; END;
   CREATE TRIGGER search_comment_added AFTER INSERT ON comments
     BEGIN INSERT INTO search_pending VALUES (new.thread_id) ON CONFLICT DO NOTHING; END;
   CREATE TRIGGER search_comment_changed AFTER UPDATE ON comments
     BEGIN INSERT INTO search_pending VALUES (new.thread_id) ON CONFLICT DO NOTHING; END;`,

  `CREATE TABLE notifications (
     id TEXT PRIMARY KEY, user_id TEXT NOT NULL, time INTEGER NOT NULL, viewed INTEGER NOT NULL, record TEXT NOT NULL
   ) STRICT;
   CREATE INDEX notifications_by_user ON notifications (user_id, time);
   CREATE TABLE board_preferences (
     user_id TEXT NOT NULL, board_id TEXT NOT NULL, record TEXT NOT NULL, PRIMARY KEY (user_id, board_id)
   ) STRICT, WITHOUT ROWID;
   CREATE TABLE past_reminders (element_id TEXT PRIMARY KEY, due_at REAL NOT NULL) STRICT;
   CREATE INDEX tasks_by_reminder ON elements (record ->> '$.content.dueReminderTimestamp') WHERE element_type = 'TASK';`,

  `CREATE TABLE ai_conversations (
     user_id TEXT NOT NULL, id TEXT NOT NULL, title TEXT NOT NULL, messages TEXT NOT NULL, updated_at INTEGER NOT NULL,
     PRIMARY KEY (user_id, id)
   ) STRICT;
   CREATE TABLE ai_feedback_reports (
     id TEXT PRIMARY KEY, status TEXT NOT NULL, updated_at INTEGER NOT NULL, record TEXT NOT NULL
   ) STRICT;`,

  `CREATE TABLE experiments (id TEXT PRIMARY KEY, record TEXT NOT NULL) STRICT;
   CREATE TABLE version_rules (id TEXT PRIMARY KEY, condition TEXT NOT NULL UNIQUE, record TEXT NOT NULL) STRICT;
   CREATE TABLE address_rules (
     list TEXT NOT NULL, address TEXT NOT NULL, record TEXT NOT NULL, PRIMARY KEY (list, address)
   ) STRICT;
   CREATE TABLE staff_access_log (
     staff_id TEXT NOT NULL, target_id TEXT NOT NULL, reason TEXT NOT NULL, time INTEGER NOT NULL
   ) STRICT;`,

  `CREATE TABLE origin_fixes (board_id TEXT PRIMARY KEY, record TEXT NOT NULL) STRICT;
   CREATE TABLE icon_settings (id TEXT PRIMARY KEY, keywords TEXT NOT NULL, fallback INTEGER NOT NULL) STRICT;
   CREATE TABLE hidden_utm_codes (code TEXT PRIMARY KEY) STRICT;`,

  `CREATE TABLE push_subscriptions (
     address TEXT PRIMARY KEY, user_id TEXT NOT NULL, type TEXT NOT NULL, record TEXT NOT NULL
   ) STRICT;
   CREATE TABLE past_digests (user_id TEXT PRIMARY KEY, period_end INTEGER NOT NULL) STRICT;
   CREATE INDEX notifications_by_board ON notifications (record ->> 'elementId');
   INSERT OR IGNORE INTO search_pending SELECT id FROM elements WHERE element_type = 'LINE';`,

  `ALTER TABLE stored_files ADD COLUMN unused_since INTEGER;`,

  `INSERT OR IGNORE INTO search_pending SELECT id FROM elements WHERE element_type = 'TABLE';`,

  `ALTER TABLE push_subscriptions ADD COLUMN session_id TEXT;
   CREATE UNIQUE INDEX push_subscriptions_by_session ON push_subscriptions (session_id, type);
   CREATE INDEX push_subscriptions_by_user ON push_subscriptions (user_id);
   CREATE TRIGGER push_session_ended AFTER DELETE ON sessions
     BEGIN DELETE FROM push_subscriptions WHERE session_id = old.sid; END;`,

  `CREATE TABLE found_texts (
     element_id TEXT PRIMARY KEY, element_type TEXT NOT NULL, board_id TEXT NOT NULL, changed_at INTEGER NOT NULL,
     folded TEXT NOT NULL, texts TEXT NOT NULL
   ) STRICT;
   INSERT INTO found_texts
     SELECT id, element_type, iif(element_type = 'BOARD', id, board_id), changed_at, folded, texts
     FROM search_texts JOIN elements ON id = element_id
     WHERE state = 'PRESENT' AND (element_type = 'BOARD' OR board_id IS NOT NULL) ORDER BY search_texts.rowid;
   DROP TABLE search_texts;
   ALTER TABLE found_texts RENAME TO search_texts;
   CREATE INDEX search_texts_by_board ON search_texts (board_id, changed_at);

   DROP INDEX elements_by_board;
   CREATE INDEX elements_by_board ON elements (board_id, state, element_type, changed_at);`,

  `CREATE TABLE copied_contents (element_id TEXT PRIMARY KEY, summary TEXT NOT NULL) STRICT;`,

  `CREATE TABLE deletions (
     element_id TEXT PRIMARY KEY, deleted_with TEXT, section TEXT NOT NULL, editors TEXT
   ) STRICT;
   INSERT INTO deletions (element_id, deleted_with, section)
     SELECT element_id, deleted_with, section FROM deleted_contents ORDER BY rowid;
   DROP TABLE deleted_contents;
   CREATE INDEX deletions_by_container ON deletions (deleted_with);`,

  // Texts are folded in another way. Those that were plain afterwards stay as they are.
  `INSERT OR IGNORE INTO search_pending
     SELECT element_id FROM search_texts WHERE length(folded) < length(CAST(folded AS BLOB));`,

  `DROP TABLE copied_contents;`,

  `CREATE TABLE search_taken (element_id TEXT PRIMARY KEY) STRICT, WITHOUT ROWID;`,

  `CREATE INDEX unviewed_notifications ON notifications (user_id, record ->> 'elementId') WHERE viewed = 0;
   CREATE INDEX shares_by_receiver ON notifications (user_id, record ->> 'elementId', time)
     WHERE record ->> 'type' IN ('SHARE', 'SHARE_REMINDER');`,

  `CREATE TABLE chores (id INTEGER PRIMARY KEY, kind TEXT NOT NULL, element_id TEXT NOT NULL, acl TEXT) STRICT;
   CREATE TABLE erased_files (id TEXT PRIMARY KEY) STRICT;`,

  // Arabic and Persian forms of one letter are folded into the same, and links are found by the name that they were given.
  `INSERT OR IGNORE INTO search_pending SELECT element_id FROM search_texts WHERE folded GLOB '*[یکىة]*';
   INSERT OR IGNORE INTO search_pending SELECT id FROM elements WHERE element_type = 'LINK';`,

  `CREATE TABLE edits (
     id INTEGER PRIMARY KEY, element_id TEXT NOT NULL, user_id TEXT NOT NULL, client_id TEXT NOT NULL, step INTEGER,
     fields TEXT NOT NULL, is_work INTEGER NOT NULL, replaced TEXT, is_replay INTEGER NOT NULL, time INTEGER NOT NULL
   ) STRICT;
   CREATE INDEX edits_by_element ON edits (element_id);
   CREATE INDEX edits_by_time ON edits (time);`,

  `CREATE TABLE mail_queue (id INTEGER PRIMARY KEY, mail TEXT NOT NULL, tries INTEGER NOT NULL, next_try INTEGER NOT NULL) STRICT;
   CREATE INDEX mail_queue_by_time ON mail_queue (next_try);`,

  `CREATE TABLE known_browsers (
     user_id TEXT NOT NULL, hash TEXT NOT NULL, signed_in_at INTEGER NOT NULL, PRIMARY KEY (user_id, hash)
   ) STRICT, WITHOUT ROWID;`,

  // Pictures are found by the name of their file.
  `INSERT OR IGNORE INTO search_pending SELECT id FROM elements WHERE element_type = 'IMAGE';`,

  'ALTER TABLE emissions ADD COLUMN left_out TEXT;',

  'ALTER TABLE edits ADD COLUMN reached TEXT;',

  // Boards that begin behind what lies on them get room for it.
  `${CANVAS_CORNERS}

   WITH boards AS (
     SELECT id, max(-500, x) AS x, max(-500, y) AS y, coalesce(record ->> '$.content.canvasOrigin.x', 0) AS origin_x,
       coalesce(record ->> '$.content.canvasOrigin.y', 0) AS origin_y
     FROM canvas_corners JOIN elements ON id = canvas_corners.board_id WHERE json_valid(record))
   UPDATE elements SET changed_at = unixepoch() * 1000, record =
     json_set(record, '$.content.canvasOrigin', json_object('x', min(x, origin_x), 'y', min(y, origin_y)))
   FROM boards WHERE elements.id = boards.id AND (x < origin_x OR y < origin_y);`,

  `CREATE TABLE uses (
     name TEXT NOT NULL, key TEXT NOT NULL, amount REAL NOT NULL, time INTEGER NOT NULL, last INTEGER NOT NULL,
     PRIMARY KEY (name, key)
   ) STRICT, WITHOUT ROWID;
   INSERT INTO uses SELECT 'invites', user_id, sum(count), min(sent_at), max(sent_at) FROM sent_invites GROUP BY user_id;
   DROP TABLE sent_invites;`,

  `CREATE TABLE element_facts (
     element_id TEXT PRIMARY KEY, parent_id TEXT, section TEXT, score REAL, trashed_at REAL, trashed_by TEXT,
     creator TEXT, last_editor TEXT, is_unfinished INTEGER, weight INTEGER NOT NULL
   ) STRICT;
   INSERT INTO element_facts
     SELECT id, parent_id, section,
       iif(section = 'INBOX', CAST(coalesce(record ->> '$.location.position.score', 0) AS REAL), NULL),
       iif(section = 'TRASH', CAST(coalesce(record ->> '$.location.position.addedDate', 0) AS REAL), NULL),
       iif(section = 'TRASH', record ->> '$.location.position.addedBy', NULL),
       record ->> '$.meta.creator', record ->> '$.meta.modifiedBy',
       iif(record ->> '$.content.image.regular' IS NULL AND coalesce(record ->> '$.content.image.original',
         record ->> '$.content.file.url', record ->> '$.content.uploadId') IS NOT NULL, 1, NULL),
       octet_length(record) + iif(octet_length(record) < 100000, 0,
         50 * (2 * length(record) - length(replace(record, '[', '')) - length(replace(record, '{', ''))))
     FROM (SELECT *, record ->> '$.location.section' AS section FROM elements WHERE json_valid(record));
   CREATE INDEX element_facts_by_parent ON element_facts (parent_id, score);
   CREATE INDEX element_facts_of_trash ON element_facts (trashed_by, trashed_at) WHERE trashed_at IS NOT NULL;
   CREATE INDEX element_facts_of_unfinished ON element_facts (is_unfinished) WHERE is_unfinished = 1;

   -- No hand can fill a board or a list like this. For each right to what lies in it, all of it would be read.
   CREATE TABLE set_aside (element_id TEXT PRIMARY KEY, record TEXT NOT NULL) STRICT;
   INSERT INTO set_aside
     SELECT id, record FROM element_facts JOIN elements ON id = element_id
     WHERE weight > 1000000 AND element_type IN ('BOARD', 'ALIAS', 'COLUMN', 'TASK_LIST');
   UPDATE elements SET record = json_set(record, '$.content', json((
     SELECT json_group_object(key, json(CASE
       WHEN type IN ('object', 'array') THEN value WHEN type IN ('null', 'true', 'false') THEN type ELSE json_quote(value) END))
     FROM json_each(record, '$.content') WHERE type = 'null' OR octet_length(value) < 10000)))
   WHERE id IN (SELECT element_id FROM set_aside);
   UPDATE element_facts SET weight = (SELECT octet_length(record) FROM elements WHERE id = element_id)
   WHERE element_id IN (SELECT element_id FROM set_aside);

   CREATE TABLE added_lengths (user_id TEXT PRIMARY KEY, day INTEGER NOT NULL, length INTEGER NOT NULL) STRICT;`,

  // An earlier form of the view failed at a line whose end is no object.
  `DROP VIEW canvas_corners; ${CANVAS_CORNERS}`,

  // What is asked of all that lies in an element is answered by the index alone.
  `DROP INDEX elements_by_parent;
   CREATE INDEX elements_by_parent ON elements (parent_id, state, element_type, link_to, id);`,

  `ALTER TABLE account_codes ADD COLUMN board_id TEXT;
   ALTER TABLE account_codes ADD COLUMN is_passed_on INTEGER;`,

  `CREATE TABLE waiting_mails (
     user_id TEXT NOT NULL, board_id TEXT NOT NULL, type TEXT NOT NULL, subject_id TEXT NOT NULL, time INTEGER NOT NULL,
     PRIMARY KEY (user_id, board_id, type, subject_id)
   ) STRICT, WITHOUT ROWID;
   CREATE INDEX waiting_mails_by_time ON waiting_mails (time);
   CREATE INDEX board_preferences_by_board ON board_preferences (board_id);
   CREATE INDEX notifications_by_time ON notifications (time, user_id);`,

  // To find the next reminders among those of all years takes longer and longer.
  `CREATE TABLE waiting_reminders (element_id TEXT PRIMARY KEY, due_at REAL NOT NULL) STRICT, WITHOUT ROWID;
   CREATE INDEX waiting_reminders_by_time ON waiting_reminders (due_at);
   INSERT INTO waiting_reminders
     SELECT id, CAST(record ->> '$.content.dueReminderTimestamp' AS REAL) FROM elements
     WHERE element_type = 'TASK' AND json_valid(record) AND record ->> '$.content.dueReminderTimestamp' IS NOT NULL;
   CREATE TRIGGER reminder_written AFTER INSERT ON elements
     WHEN new.element_type = 'TASK' AND new.record ->> '$.content.dueReminderTimestamp' IS NOT NULL
     BEGIN
       INSERT OR REPLACE INTO waiting_reminders
         VALUES (new.id, CAST(new.record ->> '$.content.dueReminderTimestamp' AS REAL));
     END;
   DROP INDEX tasks_by_reminder;`,

  `ALTER TABLE stored_files ADD COLUMN uploaded_by TEXT;`,

  // A client id belongs to whoever has stored something under it first. Those of '00' are shared by all.
  `DELETE FROM counters WHERE name = 'clientId';
   CREATE TABLE client_ids (id TEXT PRIMARY KEY, user_id TEXT NOT NULL) STRICT, WITHOUT ROWID;
   INSERT INTO client_ids
     SELECT client_id, user_id FROM (
       SELECT substr(id, 7, 6) AS client_id, coalesce(record ->> '$.meta.creator', '') AS user_id,
         min(coalesce(record ->> '$.meta.createdTime', 0))
       FROM elements WHERE length(id) >= 14 AND id NOT GLOB '??????00*' AND json_valid(record) GROUP BY client_id);
   INSERT OR IGNORE INTO client_ids
     SELECT client_id, user_id FROM (
       SELECT substr(id, 10, 6) AS client_id, coalesce(record ->> '$.userId', '') AS user_id, min(rowid)
       FROM comments WHERE length(id) >= 17 AND id NOT GLOB 'cm_??????00*' AND json_valid(record) GROUP BY client_id);`,

  // Null until the file has been looked at.
  `ALTER TABLE stored_files ADD COLUMN is_heavy INTEGER;`,
];
