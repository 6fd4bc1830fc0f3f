import { expect, it } from 'vitest';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { elementContainsSearchQuery } from './elementContainsSearchQuery.ts';

initialiseElementTypes();

it('finds the result of a formula in a table that has been drawn', () => {
  const data = [[{ value: '=6*7' }]];
  const table = buildElement({ elementType: 'TABLE', content: { tableContent: { data, colWidthsGU: [10] } } });
  getTableDisplay(readTable(table).data, 'en-US');
  expect(elementContainsSearchQuery({ queryRegEx: /42/ })(table)).toBe(true);
});

it.each([
  [{ keywords: ['pond', 'water'] }, true],
  [{ keywords: 'water' }, false],
  [{}, false],
])('finds a picture %j by its keywords: %s', (image, expected) => {
  const element = buildElement({ elementType: 'IMAGE', content: { image: image as object } });
  expect(elementContainsSearchQuery({ queryRegEx: /water/i })(element)).toBe(expected);
});
