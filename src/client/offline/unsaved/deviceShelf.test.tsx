/*
 * Checks that the shelf for unsaved changes gives and takes them even when the database refuses.
 * The database is a map behind a mocked idb-keyval, and a shared setting tells which kinds of
 * transaction fail. Changes that a closed page has left are put into localStorage by hand.
 */
import { expect, it, vi } from 'vitest';
import { type deviceShelf, LAST_CHANGES_PREFIX } from './deviceShelf.ts';

/**
 * Hoisted, because the mock's factory runs before the module's other statements. The values are
 * JSON text, hence the double quotes.
 */
const database = vi.hoisted(() => ({ records: new Map([['edit ann 1', '"Begun"']]), refuses: '' }));

vi.mock('idb-keyval', () => ({
  promisifyRequest: <Result,>(result: Result) => result,
  createStore: () => async (mode: string, use: (store: object) => unknown) => {
    // A promise that never settles, unlike the refusals below, which throw.
    if (database.refuses === 'all answers') return new Promise(() => {});
    if (database.refuses.includes(mode)) throw new DOMException('The disk is full', 'QuotaExceededError');
    return use({
      getAllKeys: () => [...database.records.keys()],
      getAll: () => [...database.records.values()],
      put: (text: string, key: string) => database.records.set(key, text),
      transaction: { commit() {} },
    });
  },
}));

const loadShelf = async () =>
  (await vi.importActual<{ deviceShelf: typeof deviceShelf }>('./deviceShelf.ts')).deviceShelf;

it('gives what a page has left, also while there is no room to take it over', async () => {
  vi.stubGlobal('IDBKeyRange', { bound() {} });
  const shelf = await loadShelf();
  const read = async () => Object.fromEntries(await shelf.read('edit ann '));
  localStorage.setItem(`${LAST_CHANGES_PREFIX}gone`, JSON.stringify([['edit ann 2', 'Ended']]));

  // Reading still works but taking over does not, so the result has to be joined from the database
  // and localStorage.
  database.refuses = 'readwrite';
  expect(await read()).toEqual({ 'edit ann 1': 'Begun', 'edit ann 2': 'Ended' });
  database.refuses = 'readwrite readonly';
  expect(await read()).toEqual({ 'edit ann 2': 'Ended' });
  database.refuses = '';
  expect(await read()).toEqual({ 'edit ann 1': 'Begun', 'edit ann 2': 'Ended' });
  // With room again, the left changes have moved into the database and their copy is gone.
  expect(localStorage).toHaveLength(0);

  vi.useFakeTimers();
  database.refuses = 'all answers';
  // The expectation is attached before the timers run, so the rejection is handled when it comes.
  // As the database stays silent, the shelf itself has to end the wait.
  const reading = expect(read()).rejects.toThrow();
  await vi.runAllTimersAsync();
  await reading;
  vi.useRealTimers();
});

it('has small copies of pictures make room for what is not saved yet', async () => {
  const isThere = { 'quorvine-pictures': true };
  database.refuses = 'readwrite';
  vi.stubGlobal('caches', {
    async delete(name: keyof typeof isThere) {
      // Deleting the pictures frees the room, so the write succeeds only if the shelf deletes them
      // and then tries again.
      database.refuses = '';
      return isThere[name];
    },
  });
  await (await loadShelf()).write(new Map([['edit ann 3', 'Ticket']]));
  expect(database.records.get('edit ann 3')).toBe('"Ticket"');
});
