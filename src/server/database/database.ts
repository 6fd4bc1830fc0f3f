import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import { MIGRATIONS } from './migrations.ts';

const LOCKED = 5;
/** SQLite's codes for a file that is locked, read-only, unreadable or on a full disk. */
const WRITE_FAILURES = [LOCKED, 8, 10, 13, 14];

/** The upper bits tell details of the same code. */
const getErrorCode = (error: unknown) =>
  error instanceof Error && 'errcode' in error ? Number(error.errcode) & 0xff : undefined;

/** Whether nothing could be written at the moment, which says nothing against what was to be written. */
export const isWriteFailure = (error: unknown) => WRITE_FAILURES.includes(getErrorCode(error) ?? 0);

/** Another process kept the file for as long as a write waits. */
export const isLockFailure = (error: unknown) => getErrorCode(error) === LOCKED;

export function openDatabase(path: string) {
  const connection = new DatabaseSync(path);
  // A commit is on the disk before it is acknowledged: the client forgets an edit once it has its answer.
  connection.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA busy_timeout = 5000');

  const statements = new Map<string, StatementSync>();
  function prepare(sql: string) {
    const statement = statements.get(sql) ?? connection.prepare(sql);
    statements.set(sql, statement);
    return statement;
  }

  /** All of the work or none of it. Transactions may be nested; the work must not wait for anything. */
  function transaction<Result>(work: () => Result): Result {
    connection.exec('SAVEPOINT work');
    try {
      const result = work();
      connection.exec('RELEASE work');
      return result;
    } catch (error) {
      // SQLite has rolled back by itself after some errors, such as a full disk.
      if (connection.isTransaction) connection.exec('ROLLBACK TO work; RELEASE work');
      throw error;
    }
  }

  const database = {
    get: <Row>(sql: string, ...values: SQLInputValue[]) => prepare(sql).get(...values) as Row | undefined,
    all: <Row>(sql: string, ...values: SQLInputValue[]) => prepare(sql).all(...values) as Row[],
    /** Answers the number of changed rows. */
    run: (sql: string, ...values: SQLInputValue[]) => Number(prepare(sql).run(...values).changes),
    transaction,
    close: () => connection.close(),
  };

  const version = database.get<{ user_version: number }>('PRAGMA user_version')?.user_version ?? 0;
  if (version > MIGRATIONS.length) {
    connection.close();
    throw new Error('the database was written by a newer version of Quorvine');
  }
  transaction(() => {
    for (const migration of MIGRATIONS.slice(version)) connection.exec(migration);
    connection.exec(`PRAGMA user_version = ${MIGRATIONS.length}`);
  });

  return database;
}

export type Database = ReturnType<typeof openDatabase>;
