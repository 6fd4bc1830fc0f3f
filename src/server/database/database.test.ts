/*
 * Opens real SQLite files in temporary folders, and checks how failures are explained, how the
 * lock keeps a second service out, and what two migrations make of older data. For the migrations,
 * openFormer builds a database that stops just before the one in question; the test fills and
 * closes it, and openDatabase then does the rest.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { expect, it, onTestFinished } from 'vitest';
import { explainFailure, openDatabase } from './database.ts';
import { MIGRATIONS } from './migrations.ts';

it('tells a full disk from other failures', () => {
  const connection = new DatabaseSync(':memory:');
  // The first page holds the schema, and a table needs another for itself, so creating one fails
  // as on a full disk.
  connection.exec('PRAGMA max_page_count = 1');
  const getFailure = (sql: string) => {
    try {
      connection.exec(sql);
    } catch (error) {
      return explainFailure(error, tmpdir())?.message;
    }
  };
  expect(getFailure('CREATE TABLE notes (text)')).toBe('its disk is full');
  expect(getFailure('SELECT * FROM nothing')).toBeUndefined();
});

it('names another service only where one holds the lock', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const path = join(folder, 'quorvine.sqlite');
  // The lock is taken on a database of its own, and this text is none. Such an error must come
  // through as it is, and not be taken for another service.
  await writeFile(`${path}.lock`, 'no lock'.repeat(100));
  expect(() => openDatabase(path)).toThrow('file is not a database');

  await rm(`${path}.lock`);
  const database = openDatabase(path);
  // Even within one process the second connection is kept out. It takes about two seconds, for
  // which the lock waits.
  expect(() => openDatabase(path)).toThrow('another running service uses it');
  database.close();
});

/** A database as it was before the migration that holds these words. */
async function openFormer(words: string) {
  const folder = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const path = join(folder, 'quorvine.sqlite');
  // The index is also the number of migrations that came before. With 3, those from 0 to 2 are run
  // and `user_version` becomes 3, so that openDatabase begins with the one that holds the words.
  const version = MIGRATIONS.findIndex((migration) => migration.includes(words));
  const former = new DatabaseSync(path);
  for (const migration of MIGRATIONS.slice(0, version)) former.exec(migration);
  former.exec(`PRAGMA user_version = ${version}`);
  return { path, former };
}

it('gives old boards that begin behind what lies on them room for it', async () => {
  const { path, former } = await openFormer('canvas_corners');
  const add = (id: string, type: string, parentId: string | null, record: string, state = 'PRESENT') =>
    former
      .prepare(
        'INSERT INTO elements (id, element_type, parent_id, state, changed_at, record) VALUES (?, ?, ?, ?, 0, ?)',
      )
      .run(id, type, parentId, state, record);
  const at = (x: number, y: number, content = {}) =>
    JSON.stringify({ location: { section: 'CANVAS', position: { x, y } }, content });
  for (const id of ['plan', 'lines', 'empty']) add(id, 'BOARD', null, '{"content":{"canvasOrigin":{"x":-2,"y":0}}}');
  add('left', 'CARD', 'plan', at(-7, 3));
  add('broken', 'CARD', 'plan', '{');
  // A line's ends count from its position: 4 - 9.5 is -5.5, which gives the -6 expected below. The
  // end that is tied to an element does not count, or its -90 would show.
  add('free', 'LINE', 'lines', at(4, -3, { start: { x: -9.5, y: 0 }, end: { elementId: 'left', x: -90, y: 0 } }));
  add('odd', 'LINE', 'lines', at(4, 0, { start: 'left' }));
  // Things in the trash need no room, so this board keeps its -2.
  add('trashed', 'CARD', 'empty', at(-50, 0), 'TRASHED');
  former.close();

  const database = openDatabase(path);
  // These hooks run in reverse order, so the database is closed before openFormer's hook removes
  // the folder.
  onTestFinished(database.close);
  const find = "SELECT id, record -> '$.content.canvasOrigin' AS origin FROM elements WHERE element_type = 'BOARD'";
  expect(database.all(find).map((row) => ({ ...(row as object) }))).toEqual([
    { id: 'plan', origin: '{"x":-7,"y":0}' },
    { id: 'lines', origin: '{"x":-6,"y":-3}' },
    { id: 'empty', origin: '{"x":-2,"y":0}' },
  ]);
});

it('leaves each client id to whoever has stored something under it first', async () => {
  const { path, former } = await openFormer('CREATE TABLE client_ids');
  const addElement = (id: string, creator: string, createdTime: number) =>
    former
      .prepare(`INSERT INTO elements (id, element_type, state, changed_at, record) VALUES (?, 'CARD', 'PRESENT', 0, ?)`)
      .run(id, JSON.stringify({ meta: { creator, createdTime } }));
  const addComment = (id: string, userId: string) =>
    former
      .prepare(`INSERT INTO comments (id, thread_id, deleted, record) VALUES (?, 'talk', 0, ?)`)
      .run(id, JSON.stringify({ userId }));
  // The client id is what follows the first six characters, here `abcdef`. Eve's element is stored
  // first, but ann's has the earlier `createdTime`, 5 against 9, so it is hers.
  addElement('1XINqYabcdef01', 'eve', 9);
  addElement('1XINqZabcdef02', 'ann', 5);
  addElement('1XINqY00000101', 'ann', 5);
  addElement('plan', 'ann', 5);
  addComment('cm_1XINqYabcdef03', 'eve');
  // Comments have no time here, and the one stored first decides: bob gets `uvwxyz`, although
  // eve's id would sort before his.
  addComment('cm_1XINqZuvwxyz01', 'bob');
  addComment('cm_1XINqYuvwxyz02', 'eve');
  former.close();

  const database = openDatabase(path);
  onTestFinished(database.close);
  const rows = database.all<{ id: string; user_id: string }>('SELECT * FROM client_ids');
  expect(rows.map(({ id, user_id }) => [id, user_id])).toEqual([
    ['abcdef', 'ann'],
    ['uvwxyz', 'bob'],
  ]);
});
