import { expect, it } from 'vitest';
import { buildAddElementsCacheOperation } from '#client/cache/utils/cacheOperationDataBuilder.ts';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import type { MessageToWorker } from './persistenceLayerCommunicationTypes.ts';
import { createRecordCompleter, createRecordShortener } from './recordDelta.ts';

const rows = Array.from({ length: 500 }, (_, row) => [{ value: `${row}` }, { value: 'Oak' }]);

const put = (id: string, content: Record<string, unknown>): MessageToWorker => {
  const operation = buildAddElementsCacheOperation([buildElement({ id, _id: id, content })], 'TEST');
  return { type: 'ACTION', payload: operation as NonNullable<typeof operation> } as MessageToWorker;
};
const putTable = (data: unknown[], others = {}) => put('table', { tableContent: { data }, ...others });

it('tells each edit of a large record by what it changes, and the worker still gets the whole record', () => {
  const [shorten, complete] = [createRecordShortener(), createRecordCompleter()];
  const edits = [
    putTable(rows.with(7, [{ value: 'Elm' }, { value: 'Ash' }]), { title: 'Trees' }),
    putTable(rows.toSpliced(3, 0, [{ value: 'new' }, { value: 'row' }])),
    put('note', { title: 'Between' }),
    putTable(rows),
    putTable(rows.slice(0, 499)),
    putTable([]),
    { type: 'FLUSH_REQUEST', requestId: 'r' } as const,
    putTable([...rows, rows[0]], { title: null }),
  ];
  expect(complete(structuredClone(shorten(putTable(rows))))).toEqual(putTable(rows));

  const sizes = edits.map((edit) => {
    const sent = structuredClone(shorten(edit));
    expect(complete(sent)).toEqual(edit);
    return JSON.stringify(sent).length;
  });
  expect(Math.max(...sizes.slice(0, 2))).toBeLessThan(1000);
});
