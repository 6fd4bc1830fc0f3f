/*
 * Tests how the record keeper handles saves that overlap. The shelves here wrap the memory shelf
 * and replace its `write`, so that a test can change a record or hold the disk back while a write
 * is under way. What counts is that a change leaves the keeper only once the shelf has its latest
 * value.
 */
import { expect, it } from 'vitest';
import { delay } from '#common/utils/lib/delay.ts';
import { createRecordKeeper } from './recordKeeper.ts';
import { createMemoryShelf } from './testing/memoryShelf.ts';

it('writes anew what has changed while it was being written', async () => {
  const shelf = createMemoryShelf();
  const keeper = createRecordKeeper({
    ...shelf,
    async write(changes) {
      shelf.write(changes);
      // This comes after the shelf has got 'Oak' but before the keeper settles that write. The
      // keeper then finds another value than it wrote and keeps the change for the second save.
      keeper.put('draft', 'Oak and elm');
    },
  });
  keeper.put('draft', 'Oak');
  await keeper.save();
  await keeper.save();
  expect(shelf.read()).toEqual([['draft', 'Oak and elm']]);
});

it('writes each change once, however often it is asked to while that is under way', async () => {
  const [written, disk] = [[] as string[][], Promise.withResolvers<void>()];
  const shelf = createMemoryShelf();
  const keeper = createRecordKeeper({
    ...shelf,
    write(changes) {
      written.push([...changes.keys()]);
      return disk.promise;
    },
  });
  const saves = ['oak', 'elm', 'elm'].map((key) => {
    keeper.put(key, 'planted');
    return keeper.save();
  });
  let isSaved = false;
  void saves[2].then(() => {
    isSaved = true;
  });
  await delay(0);
  // The third save finds the same 'planted' for elm already under way, so it writes nothing, yet
  // it still waits for the disk.
  expect([written, isSaved]).toEqual([[['oak'], ['elm']], false]);

  disk.resolve();
  await Promise.all(saves);
  expect(keeper.getChanges().size).toBe(0);
});

it('removes for good what was written again meanwhile, and removed again', async () => {
  const shelf = createMemoryShelf();
  const disk = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  const turns = disk.map(({ promise }) => promise);
  const keeper = createRecordKeeper({
    ...shelf,
    async write(changes) {
      await turns.shift();
      shelf.write(changes);
    },
  });
  // The removal is under way when 'Oak' overtakes it, and the last removal looks just like the
  // first. If the end of the first write settled it, the second would leave 'Oak' on the shelf.
  keeper.remove('draft');
  const removed = keeper.save();
  keeper.put('draft', 'Oak');
  const written = keeper.save();
  keeper.remove('draft');
  for (const [index, saved] of [removed, written].entries()) {
    disk[index].resolve();
    await saved;
  }
  await keeper.save();
  expect(shelf.read()).toEqual([]);
});
