import { expect, it } from 'vitest';
import { createRecordKeeper } from './recordKeeper.ts';
import { createMemoryShelf } from './testing/memoryShelf.ts';

it('writes anew what has changed while it was being written', async () => {
  const shelf = createMemoryShelf();
  const keeper = createRecordKeeper({
    ...shelf,
    async write(changes) {
      shelf.write(changes);
      keeper.put('draft', 'Oak and elm');
    },
  });
  keeper.put('draft', 'Oak');
  await keeper.save();
  await keeper.save();
  expect(shelf.read()).toEqual([['draft', 'Oak and elm']]);
});
