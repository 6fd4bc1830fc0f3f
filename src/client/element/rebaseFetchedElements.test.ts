import { Map as ImMap } from 'immutable';
import { expect, it } from 'vitest';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { noteLoadedAnswer, rebaseFetchedElements } from './rebaseFetchedElements.ts';

const titled = (title: string) =>
  ({ _id: 'a', id: 'a', elementType: 'BOARD', location: onCanvas('home'), content: { title } }) as const;
const hold = (title: string) => ImMap([['a', toElementRecord(titled(title))]]);

it.each([
  [30, 'second'],
  [10, 'first'],
])('of two overlapping answers, read at 20 and at %i, the %s holds', (secondTime, title) => {
  const first = titled('first');
  const afterFirst = hold('first');
  noteLoadedAnswer({ a: first }, [first], afterFirst, 20);

  // Where nothing is left to load, the store keeps what it has.
  const [record = first] = rebaseFetchedElements({ a: titled('second') }, hold('old'), afterFirst, secondTime);
  expect(record.content?.title).toBe(title);
});
