import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { expect, it, onTestFinished } from 'vitest';
import { explainFailure, openDatabase } from './database.ts';

it('tells a full disk from other failures', () => {
  const connection = new DatabaseSync(':memory:');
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
  await writeFile(`${path}.lock`, 'no lock'.repeat(100));
  expect(() => openDatabase(path)).toThrow('file is not a database');

  await rm(`${path}.lock`);
  const database = openDatabase(path);
  expect(() => openDatabase(path)).toThrow('another running service uses it');
  database.close();
});
