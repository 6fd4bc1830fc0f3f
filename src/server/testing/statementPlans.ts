import { DatabaseSync } from 'node:sqlite';

/** These stay short however long a service is in use: settings, and what is taken out again as soon as it is done. */
const SHORT_TABLES = [
  ...['experiments', 'version_rules', 'icon_settings', 'address_rules', 'hidden_utm_codes'],
  ...['chores', 'erased_files', 'search_pending', 'search_taken', 'past_reminders', 'mail_queue'],
];

/** With these words a statement says that it goes through everything, which is not for what people do all day. */
const SAYS_SO = '/* goes through all */';

const found = new Set<string>();
const { prepare } = DatabaseSync.prototype;

/** The tables of which the statement reads all rows, by their own names. */
function listTablesReadWhole(connection: DatabaseSync, sql: string) {
  const plan = prepare.call(connection, `EXPLAIN QUERY PLAN ${sql}`).all() as { detail: string }[];
  const names = plan.flatMap(({ detail }) => /^SCAN (\w+)(?! VIRTUAL)/.exec(detail)?.[1] ?? []);
  return names
    .map((name) => new RegExp(`\\b(?:FROM|JOIN|,)\\s*(\\w+) AS ${name}\\b`).exec(sql)?.[1] ?? name)
    .filter((name) =>
      prepare.call(connection, `SELECT 1 FROM sqlite_schema WHERE type = 'table' AND name = ?`).get(name),
    );
}

/** Tests look into tables as they like. */
function isAskedByTest() {
  const lines = new Error().stack?.split('\n') ?? [];
  const asker = lines.find((line) => /\.ts\b/.test(line) && !/\/(statementPlans|database)\.ts/.test(line)) ?? '';
  return /\.test\.ts|\/testing\/|\/test\//.test(asker);
}

DatabaseSync.prototype.prepare = function (sql, ...options) {
  const isRead = /^\s*(SELECT|WITH|INSERT|UPDATE|DELETE)\b/.test(sql) && !sql.includes(SAYS_SO) && !isAskedByTest();
  const tables = isRead ? listTablesReadWhole(this, sql) : [];
  if (tables.some((table) => !SHORT_TABLES.includes(table))) found.add(`${tables}: ${sql}`);
  return prepare.call(this, sql, ...options);
};

/**
 * Fails for each statement that reads all of a table which grows with use: nobody would notice on a new service, and
 * after some months it would stand still.
 */
export function requireDirectReads() {
  const statements = [...found];
  found.clear();
  if (statements.length > 0)
    throw new Error(`These read a whole table. Give them an index, or write ${SAYS_SO}:\n${statements.join('\n')}`);
}
