import { closeSync, existsSync, openSync, statfsSync } from 'node:fs';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import { createComplaint } from '../complaint.ts';
import { MIGRATIONS } from './migrations.ts';
import { keepPrivate } from './secretFile.ts';

/** In KiB. What is read again and again, such as the indexes of a large store, stays in memory. */
const CACHE_SIZE = 64 * 1024;

const LOCKED = 5;
/** SQLite's codes for a file that is locked, read-only, unreadable or on a full disk. */
const WRITE_FAILURES = [LOCKED, 8, 10, 13, 14];

/** The upper bits tell details of the same code. */
const getErrorCode = (error: unknown) =>
  error instanceof Error && 'errcode' in error ? Number(error.errcode) & 0xff : undefined;

/** Whether nothing could be written at the moment, which says nothing against what was to be written. */
export const isWriteFailure = (error: unknown): error is Error => WRITE_FAILURES.includes(getErrorCode(error) ?? 0);

/** Whether another process kept the file for as long as a write waits. */
export const isLockFailure = (error: unknown) => getErrorCode(error) === LOCKED;

const writeComplaint = createComplaint('Nothing can be saved', 'All can be saved again.');

/** SQLite and the system have words of their own for a full disk. */
export const noteWriteFailure = ({ message }: Error) =>
  writeComplaint.make(/full|no space|quota/i.test(message) ? 'the disk is full' : message);

/** SQLite's codes for a file that is malformed, or no database at all. */
const DAMAGES = [11, 26];

const DAMAGED = 'its database is damaged, as a copy can be that is made while the service runs';

const FAILED_WRITE = 10;
const FULL = 13;
/** In bytes. With less, SQLite may find no room for the files that it needs beside the database. */
const LEAST_ROOM = 1024 * 1024;

/** Without room for such a file, SQLite only speaks of a failed write. */
function isDiskFull(error: unknown, folder: string) {
  if (getErrorCode(error) === FULL || (error as NodeJS.ErrnoException).code === 'ENOSPC') return true;
  if (getErrorCode(error) !== FAILED_WRITE) return false;
  const { bavail, bsize } = statfsSync(folder);
  return bavail * bsize < LEAST_ROOM;
}

/** Says what is wrong with the data in a folder, for which the error's own words would tell its owner little. */
export function explainFailure(error: unknown, folder: string) {
  if (DAMAGES.includes(getErrorCode(error) ?? 0)) return new Error(DAMAGED);
  return isDiskFull(error, folder) ? new Error('its disk is full') : undefined;
}

const RECORD_TABLES = ['elements', 'users', 'comments', 'content_reports', 'ai_feedback_reports'];

/**
 * One record that SQLite cannot read ends every query that looks into it. The view `readable_<table>` leaves such rows
 * out, and names each of them once in the log.
 */
function createReadableViews(connection: DatabaseSync) {
  const reported = new Set<string>();
  connection.function('leave_out', (table, id) => {
    const row = `${id} of the table ${table}`;
    if (!reported.has(row)) console.error(`The record ${row} cannot be read and is left out.`);
    reported.add(row);
    return 0;
  });
  for (const table of RECORD_TABLES) {
    connection.exec(
      `CREATE TEMP VIEW readable_${table} AS SELECT rowid AS place, * FROM ${table} WHERE json_valid(record) OR leave_out('${table}', id)`,
    );
  }
}

/**
 * Keeps every other process out until the function that it answers is called. The lock is the operating system's, so
 * that none is left behind by a crash. The database's own would keep readers out too.
 */
function lock(path: string) {
  const connection = new DatabaseSync(path);
  try {
    // A service that is just being restarted may still be at its last work.
    connection.exec('PRAGMA busy_timeout = 2000; BEGIN EXCLUSIVE');
  } catch (error) {
    connection.close();
    throw isLockFailure(error) ? new Error('another running service uses it') : error;
  }
  return () => connection.close();
}

function wrap(connection: DatabaseSync) {
  const statements = new Map<string, StatementSync>();
  function prepare(sql: string) {
    const statement = statements.get(sql) ?? connection.prepare(sql);
    statements.set(sql, statement);
    return statement;
  }

  let hasWritten = false;
  /** What is written within a transaction is on the disk when that has ended. */
  function noteSuccess() {
    if (!hasWritten || connection.isTransaction) return;
    hasWritten = false;
    writeComplaint.end();
  }

  const rollbackListeners: (() => void)[] = [];

  /** Does all of the work or none of it. Transactions may be nested; the work must not wait for anything. */
  function transaction<Result>(work: () => Result): Result {
    connection.exec('SAVEPOINT work');
    try {
      const result = work();
      connection.exec('RELEASE work');
      noteSuccess();
      return result;
    } catch (error) {
      hasWritten = false;
      // SQLite has rolled back by itself after some errors, such as a full disk.
      if (connection.isTransaction) connection.exec('ROLLBACK TO work; RELEASE work');
      for (const listener of rollbackListeners) listener();
      throw error;
    }
  }

  return {
    get: <Row>(sql: string, ...values: SQLInputValue[]) => prepare(sql).get(...values) as Row | undefined,
    all: <Row>(sql: string, ...values: SQLInputValue[]) => prepare(sql).all(...values) as Row[],
    /** Reads one row at a time, for those that could fill the memory together. */
    iterate: <Row>(sql: string, ...values: SQLInputValue[]) => prepare(sql).iterate(...values) as Iterable<Row>,
    /** Answers the number of changed rows. */
    run(sql: string, ...values: SQLInputValue[]) {
      const changes = Number(prepare(sql).run(...values).changes);
      hasWritten ||= changes > 0;
      noteSuccess();
      return changes;
    },
    transaction,
    /**
     * For what is noted in passing, since reading needs no room on the disk. Within a transaction it fails with the rest:
     * SQLite may have ended that by itself.
     */
    writeIfPossible(write: () => void) {
      const isAlone = !connection.isTransaction;
      try {
        write();
      } catch (error) {
        if (!isAlone || !isWriteFailure(error)) throw error;
        noteWriteFailure(error);
      }
    },
    /** For whatever is remembered of the stored rows. */
    onRollback: (listener: () => void) => void rollbackListeners.push(listener),
    close: () => connection.close(),
  };
}

export type Database = ReturnType<typeof wrap>;

function migrate(connection: DatabaseSync, { get, transaction }: Database) {
  const version = get<{ user_version: number }>('PRAGMA user_version')?.user_version ?? 0;
  if (version > MIGRATIONS.length) throw new Error('the database was written by a newer version of Quorvine');
  transaction(() => {
    for (const migration of MIGRATIONS.slice(version)) connection.exec(migration);
    connection.exec(`PRAGMA user_version = ${MIGRATIONS.length}`);
  });
}

/** Damage is found here, or else only by the edits that come upon it. Reads the whole file. */
function requireSound({ get }: Database) {
  const result = get<{ quick_check: string }>('PRAGMA quick_check(1)')?.quick_check;
  if (result !== 'ok') throw new Error(DAMAGED);
}

/** SQLite gives the files that it lays beside one the same rights. */
function keepFilesPrivate(path: string) {
  for (const name of [path, `${path}.lock`]) {
    closeSync(openSync(name, 'a', 0o600));
    for (const suffix of ['', '-wal', '-shm', '-journal']) if (existsSync(name + suffix)) keepPrivate(name + suffix);
  }
}

export function openDatabase(path: string): Database {
  keepFilesPrivate(path);
  const unlock = lock(`${path}.lock`);
  // This file is gone after a regular end, but not after a crash or in a copy that was made of an open database.
  const wasInUse = existsSync(`${path}-wal`);
  const connection = new DatabaseSync(path);
  const database = wrap(connection);
  function close() {
    connection.close();
    unlock();
  }

  try {
    // A commit is on the disk before it is acknowledged: the client forgets an edit once it has its answer.
    connection.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA busy_timeout = 5000');
    connection.exec(`PRAGMA cache_size = -${CACHE_SIZE}`);
    if (wasInUse) requireSound(database);
    migrate(connection, database);
    createReadableViews(connection);
    return { ...database, close };
  } catch (error) {
    close();
    throw error;
  }
}

/** For a thread of its own, beside the connection that writes. */
export function openForReading(path: string): Database {
  const connection = new DatabaseSync(path, { readOnly: true });
  createReadableViews(connection);
  return wrap(connection);
}
