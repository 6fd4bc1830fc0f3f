import { expect, it } from 'vitest';
import { buildElementMap, buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { deriveCacheOperation } from './cacheOperationDataBuilder.ts';

const before = buildElementMap(...Array.from({ length: 100 }, (_, index) => ({ id: `e${index}` })));
const put = (...ids: string[]) => before.merge(ids.map((id) => [id, buildElementRecord({ id })] as const));

it.each([
  ['nothing', before, null],
  ['only the order', before.reverse(), null],
  ['one record', put('e50'), { type: 'AddElements', actionType: 'TEST', elementIds: ['e50'] }],
  ['two records far apart', put('e3', 'new'), { type: 'AddElements', elementIds: { length: 2 } }],
  ['a removal', before.delete('e7'), { type: 'RemoveElements', elementIds: ['e7'] }],
  ['an addition and a removal', put('new').delete('e7'), { elementIds: ['new'], removedIds: ['e7'] }],
  ['everything', before.clear(), { type: 'ClearElements' }],
])('derives the operation for an action that changed %s', (_, after, operation) => {
  expect({ operation: deriveCacheOperation({ type: 'TEST' }, after, before) }).toMatchObject({ operation });
});
