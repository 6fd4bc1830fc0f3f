import { expect } from 'vitest';
import { updateCells } from '#common/table/tableDataUtils.ts';
import { describeTableEdit, getCellNames } from '#common/table/tableExcerpt.ts';
import { removeLines } from '#common/table/tableStructureUtils.ts';
import type { TableContent } from '#common/table/tableTypes.ts';
import { it, update } from '#server/testing/sharedBoard.ts';

const EMPTY: TableContent = { data: [[{ value: null }, { value: null }]], colWidthsGU: [10, 10] };
const write = (col: number, value: string) => updateCells(EMPTY, [[0, col, 0, col]], () => ({ value }));

it('keeps both edits when two people change different cells at once', async ({ scene }) => {
  const { ann, bob, annElsewhere, seed, boardId, stored } = scene;
  const id = seed.add('TABLE', boardId, { content: { tableContent: EMPTY } });

  await ann.send(update(id, {}, describeTableEdit(EMPTY, write(0, 'Ann'))));
  // This is the edit as it was sent before the windows sent excerpts alone.
  const tableContent = write(1, 'Bob');
  await bob.send(update(id, { tableContent }, { tableBase: describeTableEdit(EMPTY, tableContent).tableBase }));

  const data = [[{ value: 'Ann' }, { value: 'Bob' }]];
  expect(stored(id)?.content).toMatchObject({ tableContent: { data }, width: 20 });
  const told = (await annElsewhere.take()).at(-1);
  expect(told).toMatchObject({ updates: [{ tableEdit: { cells: [{ row: 0, col: 1, cell: { value: 'Bob' } }] } }] });
  expect(JSON.stringify(told)).not.toContain('Ann');
});

it('names the cells that somebody else had filled first', async ({ scene }) => {
  const { ann, bob, seed, boardId } = scene;
  const id = seed.add('TABLE', boardId, { content: { tableContent: EMPTY } });
  await ann.send(update(id, {}, describeTableEdit(EMPTY, write(0, 'Ann'))));
  const edit = describeTableEdit(EMPTY, { ...EMPTY, data: [[{ value: 'Bob' }, { value: 'Ben' }]] });
  const lateCells = { [id]: getCellNames(edit.tableEdit).slice(0, 1) };
  expect(await bob.send(update(id, {}, edit))).toEqual({ status: 200, leftOutIds: [id], lateCells });
});

it('brings a removed column back for what was written into it, once it is told the whole table', async ({ scene }) => {
  const { ann, bob, seed, boardId, stored } = scene;
  const table = { ...EMPTY, data: [[{ value: 'Price' }, { value: 'Plant' }], EMPTY.data[0]] };
  const id = seed.add('TABLE', boardId, { content: { tableContent: table } });
  await bob.send(update(id, {}, describeTableEdit(table, removeLines(table, 'col', [0]))));

  const written = updateCells(table, [[1, 0, 1, 0]], () => ({ value: '12' }));
  const { tableBase, tableEdit } = describeTableEdit(table, written);
  expect(await ann.send(update(id, {}, { tableBase, tableEdit }))).toMatchObject({ status: 409 });
  expect(await ann.send(update(id, { tableContent: written }, { tableBase }))).toEqual({ status: 200 });
  expect(stored(id)?.content?.tableContent).toMatchObject({ data: written.data });
});

it('takes no edit of a table for a reaction', async ({ scene }) => {
  const { bob, seed, boardId } = scene;
  const id = seed.add('TABLE', boardId, { content: { tableContent: EMPTY } });
  const fields = {
    updateType: 'REACTION',
    reactionLatest: { emojiCode: 'x' },
    ...describeTableEdit(EMPTY, write(0, 'a')),
  };
  expect(await bob.send(update(id, { reactions: [] }, fields))).toMatchObject({ status: 403 });
});

it.for([{ data: 'Price' }, { data: [null] }, 'Price'])(
  'replaces a stored %j, which is no table, by the whole of an edited one',
  async (tableContent, { scene }) => {
    const { bob, seed, boardId, stored } = scene;
    const id = seed.add('TABLE', boardId, { content: { tableContent } });
    const written = write(0, 'Bob');
    const { tableBase, tableEdit } = describeTableEdit(EMPTY, written);
    expect(await bob.send(update(id, {}, { tableBase, tableEdit }))).toMatchObject({ status: 409 });
    expect(await bob.send(update(id, { tableContent: written }, { tableBase }))).toEqual({ status: 200 });
    expect(stored(id)?.content?.tableContent).toEqual(written);
  },
);
