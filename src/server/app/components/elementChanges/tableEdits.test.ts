import { expect } from 'vitest';
import { packBase } from '#common/table/tableBase.ts';
import { it, update } from '../../../testing/sharedBoard.ts';

const row = (...values: (string | null)[]) => ({ data: [values.map((value) => ({ value }))], colWidthsGU: [10, 10] });
const EMPTY = row(null, null);

it('keeps both edits when two people change different cells at once', async ({ scene }) => {
  const { ann, bob, annElsewhere, seed, boardId, stored } = scene;
  const id = seed.add('TABLE', boardId, { content: { tableContent: EMPTY } });
  const edit = (tableContent: typeof EMPTY) =>
    update(id, { tableContent }, { tableBase: packBase(EMPTY, tableContent) });

  await ann.send(edit(row('Ann', null)));
  await bob.send(edit(row(null, 'Bob')));

  const both = { tableContent: row('Ann', 'Bob'), width: 20 };
  expect(stored(id)?.content).toMatchObject(both);
  expect((await annElsewhere.take()).at(-1)).toMatchObject({ updates: [{ changes: both }] });
});
