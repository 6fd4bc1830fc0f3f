import { describe, expect, it } from 'vitest';
import { CELL_DRAFT_JS_PREFIX, getRawTextFromCellContentString } from './tableCellContentStringUtils.ts';
import { getTableDisplay } from './tableCellFormattingUtils.ts';
import { getBounds, getSelectedCells, toggleRange } from './tableCellSelectionUtils.ts';
import { addTextStyle, getCellDocument, withEditedDocument } from './tableCellTextUtils.ts';
import {
  getCopySource,
  pasteBlock,
  readPastedBlock,
  readTabSeparated,
  writeTabSeparated,
} from './tableClipboardUtils.ts';
import { fillCells } from './tableDataUtils.ts';
import { getInitialTableData } from './tableInitialisationUtils.ts';
import { getNewColumnWidths, resizeTable } from './tableSizeUtils.ts';
import { followCell, insertLines, moveLines, removeLines } from './tableStructureUtils.ts';
import type { TableContent } from './tableTypes.ts';

const settings = { locale: 'en-US' };

function table(...rows: string[]): TableContent {
  const data = rows.map((row) => row.split('|').map((value) => ({ value: value || null })));
  return { data, colWidthsGU: data[0].map(() => 11) };
}

const toRows = ({ data }: TableContent) => data.map((cells) => cells.map(({ value }) => value ?? '').join('|'));

describe('rows and columns', () => {
  const sums = table('1|', '2|', '3|', '=SUM(A1:A3)|=$A$2');
  const row = (index: number) => ({ first: index, last: index });

  it.each([
    ['an inserted row', insertLines(sums, 'row', 1, 1), '=SUM(A1:A4)|=$A$3'],
    ['an inserted column', insertLines(sums, 'col', 0, 1), '|=SUM(B1:B3)|=$B$2'],
    ['a removed row', removeLines(sums, 'row', [1]), '=SUM(A1:A2)|=#REF!'],
    ['a row moved within a range', moveLines(sums, 'row', row(2), 0), '=SUM(A1:A3)|=$A$3'],
    ['a row moved out of a range', moveLines(sums, 'row', row(1), 3), '=SUM(A1:A2)|=$A$4'],
  ])('keep references true after %s', (_change, changed, formulas) => {
    expect(toRows(changed)).toContain(formulas);
  });

  it('pass a header on sideways but not downwards', () => {
    const fresh = { data: getInitialTableData(), colWidthsGU: [11, 11, 12] };
    expect(insertLines(fresh, 'col', 3, 2).data[0][4]).toEqual(fresh.data[0][0]);
    expect(insertLines(fresh, 'row', 1, 1).data[1][0]).toEqual({ value: null });
  });

  it('go at a resize only when they are empty', () => {
    const resized = resizeTable(table('a|b|', '||', '||'), { width: -20, height: -40 });
    expect([toRows(resized), resized.colWidthsGU]).toEqual([['a|b'], [6.5, 6.5]]);
    expect(getNewColumnWidths([100, 45, 100], 40, -120)).toEqual([42.5, 40, 42.5]);
  });

  it.each([
    [table('a|1', '|', 'b|2', 'c|3'), { row: 2, col: 1 }],
    [table('|a|1', '|b|2', '|c|3'), { row: 1, col: 2 }],
    [table('b|2', 'a|1', 'c|3'), { row: 0, col: 1 }],
    [table('x|1', 'b|2', 'c|3'), { row: 1, col: 1 }],
    [table('a|1', 'c|3'), undefined],
  ])('take an open cell along when somebody else changes them (%#)', (changed, cell) => {
    expect(followCell(table('a|1', 'b|2', 'c|3').data, changed.data, { row: 1, col: 1 })).toEqual(cell);
  });
});

it('fills formulas with their free references shifted', () => {
  const filled = fillCells(table('1|=A1*$A$1', '2|'), getBounds([0, 1, 0, 1]), [0, 1, 1, 1]);
  expect(toRows(filled)[1]).toBe('2|=A2*$A$1');
});

it('takes a cell that is selected again out of its range', () => {
  const cells = getSelectedCells(toggleRange([[2, 2, 0, 0]], [1, 1, 1, 1]));
  expect(cells).toHaveLength(8);
  expect(cells).not.toContainEqual({ row: 1, col: 1 });
});

describe('the clipboard', () => {
  it('carries tabs, line breaks and quotes', () => {
    const rows = [
      ['a\tb', '"quoted" word', ''],
      ['two\nlines', '5" nail', ''],
    ];
    expect(readTabSeparated(writeTabSeparated(rows))).toEqual(rows);
  });

  it('repeats an own copy over a larger selection, with results for formulas', () => {
    const content = table('$2|=A1*2', '|', '|');
    const source = getCopySource(getTableDisplay(content.data, 'en-US'), getBounds([0, 1, 0, 1]));
    const pasted = pasteBlock(content, readPastedBlock('$4.00', source), getBounds([1, 0, 2, 1]), settings);
    expect(pasted?.content.data[2][1]).toMatchObject({ value: '4', type: { name: 'CURRENCY' } });
  });

  it('grows the table, up to its limit', () => {
    const paste = (text: string) => pasteBlock(table('x'), readPastedBlock(text), getBounds([0, 0, 0, 0]), settings);
    expect(paste('a\tb\r\nc\r\n')?.content.data).toEqual(table('a|b', 'c|').data);
    expect(paste('a\n'.repeat(501))).toBeUndefined();
  });
});

describe('styled text', () => {
  const bold = { type: 'bold' } as const;
  const red = { type: 'textStyle', attrs: { color: 'red' } } as const;
  const content = [
    { type: 'text', text: 'one', marks: [bold] },
    { type: 'hardBreak' },
    { type: 'text', text: 'two', marks: [bold, red] },
  ] as const;
  const document = JSON.parse(JSON.stringify({ type: 'doc', content: [{ type: 'paragraph', content }] }));
  const cell = withEditedDocument({ value: null }, document, settings);

  it('is stored in the block format and comes back as it was', () => {
    expect([cell.textStyle, getRawTextFromCellContentString(cell.value)]).toEqual([['BOLD'], 'one\ntwo']);
    expect(getCellDocument(cell)).toEqual(document);
  });

  it('loses its own colours to that of the cell', () => {
    expect(addTextStyle(cell, 'BG-pink').value).not.toContain('TEXT-red');
  });

  it.each(['{', 'null', '{"blocks":[null]}'])('is shown as it stands when it is broken: %s', (json) => {
    expect(getRawTextFromCellContentString(CELL_DRAFT_JS_PREFIX + json)).toBe(CELL_DRAFT_JS_PREFIX + json);
  });
});
