import { describe, expect, it } from 'vitest';
import { completeEdit, isSameTable, mergeTables, needsWholeTable, replayTableEdit } from './mergeTables.ts';
import { CELL_DRAFT_JS_PREFIX, getRawTextFromCellContentString } from './tableCellContentStringUtils.ts';
import { getTableDisplay } from './tableCellFormattingUtils.ts';
import { getBounds, getSelectedCells, toggleRange } from './tableCellSelectionUtils.ts';
import { addTextStyle, getCellDocument, withEditedDocument } from './tableCellTextUtils.ts';
import { getCopySource, pasteBlock, readPastedBlock, readTabSeparated } from './tableClipboardUtils.ts';
import { fillCells, updateCells } from './tableDataUtils.ts';
import { completeExcerpt, describeTableEdit, getCellNames } from './tableExcerpt.ts';
import { getInitialTableColWidthsGU, getInitialTableData } from './tableInitialisationUtils.ts';
import { followCell } from './tableLineIds.ts';
import { getNewColumnWidths, resizeColumns, resizeTable } from './tableSizeUtils.ts';
import { insertLines, moveLines, removeLines } from './tableStructureUtils.ts';
import type { CellSelectionRange, TableCell, TableContent } from './tableTypes.ts';
import { typeIntoTable } from './tableTyping.ts';
import { writeTabSeparated } from './writeTableTexts.ts';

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
    ['rows added between a range and its sum', insertLines(sums, 'row', 3, 2), '=SUM(A1:A5)|=$A$2'],
    ['a row added behind a sum', insertLines(sums, 'row', 4, 1), '=SUM(A1:A3)|=$A$2'],
    ['an inserted column', insertLines(sums, 'col', 0, 1), '|=SUM(B1:B3)|=$B$2'],
    ['a removed row', removeLines(sums, 'row', [1]), '=SUM(A1:A2)|=#REF!'],
    ['a row moved within a range', moveLines(sums, 'row', row(2), 0), '=SUM(A1:A3)|=$A$3'],
    ['a row moved out of a range', moveLines(sums, 'row', row(1), 3), '=SUM(A1:A2)|=$A$4'],
  ])('keep references true after %s', (_change, changed, formulas) => {
    expect(toRows(changed)).toContain(formulas);
  });

  it('take the places that formulas have named in advance when they are added at the end', () => {
    const ahead = table('1', '=A1/A$3');
    expect(toRows(insertLines(ahead, 'row', 2, 1))).toEqual(['1', '=A1/A$3', '']);
    expect(toRows(insertLines(ahead, 'row', 0, 1))).toEqual(['', '1', '=A2/A$4']);
  });

  it('pass a header on sideways but not downwards', () => {
    const fresh = { data: getInitialTableData(), colWidthsGU: [11, 11, 12] };
    expect(insertLines(fresh, 'col', 3, 2).data[0][4]).toEqual(fresh.data[0][0]);
    expect(insertLines(fresh, 'row', 1, 1).data[1][0]).toEqual({ value: null });
  });

  it.each([
    ['between amounts', 2, '€5.00'],
    ['after them', 3, '€5.00'],
    ['above the heading', 0, '5'],
    ['beside a percentage', 4, '5'],
  ])('that are added %s write what is typed as their neighbours do', (_name, at, shown) => {
    const { table: amounts } = typeIntoTable(table(''), 'Price\n€3\n€4.50\n12%\n14%', settings);
    const { table: typed } = typeIntoTable(insertLines(amounts, 'row', at, 1), '5', settings, { row: at, col: 0 });
    expect(getTableDisplay(typed.data, 'en-US')[at][0].text).toBe(shown);
  });

  it('go at a resize only when they are empty', () => {
    const resized = resizeTable(table('a|b|', '||', '||'), { width: -20, height: -40 });
    expect([toRows(resized), resized.colWidthsGU]).toEqual([['a|b'], [6.5, 6.5]]);
    expect(getNewColumnWidths([100, 45, 100], 40, -120)).toEqual([42.5, 40, 42.5]);
  });

  it.each([
    { selected: [1, 1, 1, 1], rows: ['a|', '|'] },
    { selected: [-1, 1, 2, 1], rows: ['a|'] },
    { selected: [1, -1, 1, 3], rows: ['a', ''] },
  ] satisfies { selected: CellSelectionRange; rows: string[] }[])(
    'stay at a resize up to where the selection ends: $selected',
    (row) => {
      const resized = resizeTable(table('a|||', '|||', '|||'), { width: -40, height: -40 }, row.selected);
      expect(toRows(resized)).toEqual(row.rows);
    },
  );

  it('are resized together, and the table ends on a grid line', () => {
    const resized = resizeColumns(table('a|b|c'), [0, 2], (col) => (col === 0 ? 1 : 7.3));
    expect(resized.colWidthsGU).toEqual([4, 11, 8]);
  });

  it.each([
    [insertLines(sums, 'row', 0, 1), { row: 2, col: 1 }],
    [insertLines(sums, 'col', 1, 1), { row: 1, col: 2 }],
    [moveLines(sums, 'row', row(1), 0), { row: 0, col: 1 }],
    [table('x|', 'y|', '3|', '|'), { row: 1, col: 1 }],
    [removeLines(sums, 'row', [1]), undefined],
  ])('take an open cell along when somebody else changes them (%#)', (changed, cell) => {
    expect(followCell(sums, changed, { row: 1, col: 1 })).toEqual(cell);
  });
});

describe('two edits of the same table', () => {
  const base = table('a|1', 'b|2', 'sum|=SUM(B1:B2)');
  const edit = (content: TableContent, row: number, col: number, fields: Partial<TableCell>) =>
    updateCells(content, [[row, col, row, col]], (cell) => ({ ...cell, ...fields }));
  const write = (row: number, col: number, value: string, content = base) => edit(content, row, col, { value });
  /** Merges as the service does, which sees the whole of the later table only when it has to. */
  function merge(later: TableContent, earlier: TableContent) {
    const edit = describeTableEdit(base, later);
    const whole = { edited: later, base: completeExcerpt(edit.tableBase, later) };
    const read = needsWholeTable(edit, earlier) ? whole : completeEdit(edit, earlier);
    return mergeTables(read.base, read.edited, earlier);
  }

  it.each([
    ['two cells', write(0, 0, 'x'), write(1, 1, '5'), ['x|1', 'b|5', 'sum|=SUM(B1:B2)']],
    ['a cell and a row', write(1, 0, '=B2'), insertLines(base, 'row', 1, 1), ['a|1', '|', '=B3|2', 'sum|=SUM(B1:B3)']],
    [
      'a row and a column',
      write(1, 0, 'r', insertLines(base, 'row', 1, 1)),
      write(1, 0, 'c', insertLines(base, 'col', 0, 1)),
      ['|a|1', '|r|', 'c|b|2', '|sum|=SUM(C1:C3)'],
    ],
    [
      'a cell and a move',
      write(0, 0, 'x'),
      moveLines(base, 'row', { first: 0, last: 0 }, 1),
      ['b|2', 'x|1', 'sum|=SUM(B1:B2)'],
    ],
    [
      'a formula overwritten, and rewritten by a move',
      write(2, 1, '9'),
      moveLines(base, 'row', { first: 0, last: 0 }, 2),
      ['b|2', 'sum|9', 'a|1'],
    ],
    [
      'a column, and a new row that a formula refers to',
      insertLines(base, 'col', 0, 1),
      write(1, 0, '=SUM(B1:B2)', insertLines(base, 'row', 0, 1)),
      ['||', '|=SUM(C1:C2)|1', '|b|2', '|sum|=SUM(C2:C3)'],
    ],
    ['a cell and a removal', write(1, 0, 'x'), removeLines(base, 'row', [0]), ['x|2', 'sum|=SUM(B1:B1)']],
    ['a cell in a removed row', write(0, 0, 'x'), removeLines(base, 'row', [0]), ['x|1', 'b|2', 'sum|=SUM(B1:B2)']],
  ])('are both kept, whichever comes first: %s', (_edits, one, other, rows) => {
    expect([toRows(merge(one, other)), toRows(merge(other, one))]).toEqual([rows, rows]);
  });

  it('keep the rows that both have added at the end', () => {
    const append = (value: string) => write(3, 0, value, insertLines(base, 'row', 3, 1));
    expect(
      toRows(merge(append('x'), append('y')))
        .slice(3)
        .sort(),
    ).toEqual(['x|', 'y|']);
  });

  it('leave what the later one has kept where both together have removed every row', () => {
    expect(toRows(merge(removeLines(base, 'row', [1, 2]), removeLines(base, 'row', [0])))).toEqual(['a|1']);
  });

  it('come to nothing where a row that is to go again has been written into', () => {
    const table = { ...base, colWidthsGU: getInitialTableColWidthsGU().slice(1) };
    const removal = describeTableEdit(table, removeLines(table, 'row', [0]));
    const current = write(0, 0, 'x', table);
    expect(isSameTable(replayTableEdit(removal, current), current)).toBe(true);
  });

  it('count all rows that both have added above a sum', () => {
    const add = (value: string) => write(2, 1, value, insertLines(base, 'row', 2, 1));
    expect(toRows(merge(add('3'), add('4'))).at(-1)).toBe('sum|=SUM(B1:B4)');
  });

  it('leave the later value in a cell, with its type and the look that the other gave it', () => {
    const earlier = edit(base, 0, 1, { value: '2024-03-04', type: { name: 'DATE_TIME' }, background: 'red' });
    expect(merge(write(0, 1, '7'), earlier).data[0][1]).toEqual({ value: '7', background: 'red' });
  });
});

describe('an undone edit of a table', () => {
  const base = table('a|1', 'b|2', 'paid|5', 'sum|=SUM(B1:B2)', 'all|=SUM(B1:B3)');
  const write = (content: TableContent, row: number, value: string) =>
    updateCells(content, [[row, 0, row, 0]], () => ({ value }));
  /** The step is taken back after `others` have gone on with the table that it led to. */
  function undo(before: TableContent, after: TableContent, others: TableContent, written?: string[]) {
    const { tableBase, tableEdit } = describeTableEdit(after, before);
    return toRows(replayTableEdit({ tableBase, tableEdit }, others, new Set(written)));
  }

  it('brings a row back into the sums that had counted it, and into no others', () => {
    const removed = removeLines(base, 'row', [2]);
    expect(undo(base, removed, removed)).toEqual(toRows(base));
    const added = write(insertLines(removed, 'row', 2, 1), 2, 'c');
    expect(undo(base, removed, added)).toEqual(['a|1', 'b|2', 'c|', 'paid|5', 'sum|=SUM(B1:B3)', 'all|=SUM(B1:B4)']);
  });

  it('takes a formula back that has only followed the rows of others', () => {
    const table = write(base, 0, '=B2*2');
    const others = insertLines(table, 'row', 1, 1);
    const written = getCellNames(describeTableEdit(table, others).tableEdit);
    expect(undo(base, table, others, written)).toEqual(toRows(insertLines(base, 'row', 1, 1)));
  });

  it.each([
    ['=B2*2', ['a|1', '|', '=B2*2|2', 'paid|5', 'sum|=SUM(B1:B3)', 'all|=SUM(B1:B4)']],
    ['=SUM(B1:B3)', ['a|1', '=SUM(B1:B2)|2', 'paid|5', 'sum|=SUM(B1:B2)', 'all|=SUM(B1:B3)']],
  ])('leaves a row to which alone somebody has referred since: %s', (formula, rows) => {
    const added = insertLines(base, 'row', 1, 1);
    const others = write(added, 2, formula);
    expect(undo(base, added, others, [`${others.lineIds?.row[2]}:0`])).toEqual(rows);
  });
});

it('takes texts that were typed ahead, and grows for them', () => {
  const typed = typeIntoTable(table('|old', '|'), 'a\t\tb\t\n=SUM(1\nc\td\te', settings);
  expect([toRows(typed.table), typed.coords]).toEqual([['a|old|', 'b|=SUM(1)|', 'c|d|e'], { row: 2, col: 2 }]);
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
    const text = writeTabSeparated(rows);
    expect(readTabSeparated(text)).toEqual(rows);
    expect(readTabSeparated(text.replaceAll('\n', '\r\n'))).toEqual(rows);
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
