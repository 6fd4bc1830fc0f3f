import { expect, it } from 'vitest';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import { getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { elementContainsSearchQuery } from './elementContainsSearchQuery.ts';

it('finds the result of a formula in a table that has been drawn', () => {
  const data = [[{ value: '=6*7' }]];
  const table = buildElement({ elementType: 'TABLE', content: { tableContent: { data, colWidthsGU: [10] } } });
  getTableDisplay(data, 'en-US');
  expect(elementContainsSearchQuery({ queryRegEx: /42/ })(table)).toBe(true);
});
