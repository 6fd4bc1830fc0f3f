/*
 * Checks the order, filtering and chunking of the picker's rows, and the column count for several
 * window widths.
 */
import { range } from 'es-toolkit';
import { expect, it } from 'vitest';
import { getColumnCount, getEmojisRowData } from './reactionPopupUtil.ts';

const emoji = (unified: string, name: string, category: string, sort_order = 0) => ({
  unified,
  name,
  category,
  sort_order,
  short_names: [name.replaceAll(' ', '_')],
});
/**
 * The negative `sort_order` reverses the cats, so C8 has to come first. The tone belongs to a
 * category without a section and must never be listed.
 */
const data = [
  emoji('F', 'flag (white)', 'Flags'),
  emoji('T', 'light tone', 'Component'),
  ...range(9).map((i) => emoji(`C${i}`, `cat ${i}`, 'Animals & Nature', -i)),
];
/**
 * `unknown` has the highest count but no record, so it has to drop out. C1 and C2 tie, and the
 * later entry comes first.
 */
const counts = { C1: 1, unknown: 9, F: 2, C2: 1 };

// CAT_3 is found through the short name, regardless of case, and the bracket is taken literally
// rather than as a pattern.
it.each([
  ['', ['Frequently used', 'F C2 C1', 'Animals & Nature', 'C8 C7 C6 C5 C4 C3 C2 C1', 'C0', 'Flags', 'F']],
  ['CAT_3', ['Animals & Nature', 'C3']],
  ['(', ['Frequently used', 'F', 'Flags', 'F']],
  ['tone', []],
])('lists for the filter %j', (filter, expected) => {
  const rows = getEmojisRowData(data, counts, filter);
  expect(rows.map((row) => row.emojis?.map(({ unified }) => unified).join(' ') ?? row.section)).toEqual(expected);
});

it('fills the width of a phone, upright and on its side', () => {
  // (390 - 48) / 42 is 8.14 and (844 - 48) / 42 is 18.95; both are rounded down.
  expect([getColumnCount(true, 390), getColumnCount(true, 844), getColumnCount(false, 1440)]).toEqual([8, 18, 8]);
  const rows = getEmojisRowData(data, {}, 'cat', 5);
  expect(rows.map(({ emojis }) => emojis?.length)).toEqual([undefined, 5, 4]);
});
