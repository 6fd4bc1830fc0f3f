import { range } from 'es-toolkit';
import { describe, expect, it, vi } from 'vitest';
import { createDice } from '../../testing/dice.ts';
import { createNewCellData } from '../cellTypes/tableCellTypeUtils.ts';
import { getTableSize } from '../tableCellDataPropertyUtils.ts';
import { getTableDisplay, getTableTexts } from '../tableCellFormattingUtils.ts';
import { boundsToRange } from '../tableCellSelectionUtils.ts';
import { updateCells } from '../tableDataUtils.ts';
import { insertLines, moveLines, removeLines } from '../tableStructureUtils.ts';
import type { CellTypeName, TableContent } from '../tableTypes.ts';
import { getColName, parseCellColName } from './cellNames.ts';
import { getCellReferences } from './formulaReferences.ts';
import { getReferenceSlot, toStoredFormula } from './formulaTyping.ts';

const calculate = (rows: string[][]) =>
  getTableTexts(
    rows.map((texts) => texts.map((text) => createNewCellData({ value: null }, text, { locale: 'en-US' }))),
    'en-US',
  );

describe('a formula', () => {
  const ROWS = [
    ['Fig', '€10', '2', '1/31/2024'],
    ['Vine', '€5', '50%', '3/1/2024'],
    ['Fern', '', 'TRUE', ''],
  ];

  it.each([
    ['=1+2*3^2', '19'],
    ['=10-3-2', '5'],
    ['=0.1+0.2=0.3', 'TRUE'],
    ['="a""b"&c1', 'a"b2'],
    ['=SUM(B1:B3)', '€15.00'],
    ['=SUM(B:B)*C2', '€7.50'],
    ['=B1/B2', '2'],
    ['=AVERAGE(B1:B3)', '€7.50'],
    ['=D2-D1', '30'],
    ['=EDATE(D1;1)', '2/29/2024'],
    ['=NETWORKDAYS(D1,D2)', '23'],
    ['=WEEKDAY(D2)&WEEKDAY(D2,2)&WEEKDAY(D2,3)', '654'],
    ['=DATEDIF(D1,D2+366,"MD")&DATEDIF(D1,D2+366,"YM")&DATEDIF(D1,D2+366,"YD")', '2130'],
    ['=SUBSTITUTE("a-b-c","-","+",2)&SUBSTITUTE("a-b","-","+",2)', 'a-b+ca-b'],
    ['=ROUND(FV(10%,2,-100,0,1),2)', '231'],
    ['=SUMIF(A1:A3,"f*",B1:B3)', '€10.00'],
    ['=COUNTIF(B1:B3,">5")', '1'],
    ['=VLOOKUP("vine",A1:B3,2,FALSE)', '€5.00'],
    ['=IF(C3,"yes",1/0)', 'yes'],
    ['=IFERROR(1/0,7)', '7'],
    ['=ROUND(-1.005,2)', '-1.01'],
    ['=LOG10(100)', '2'],
    ['=MID("😀x",FIND("x","😀x"),1)&SEARCH("X","x😀x",2)&MATCH("?x","😀x",0)', 'x31'],
    ['=COUNTA(A1:ZZZ3)', '10'],
    ['=1/B3', '#DIV/0!'],
    ['=A1+1', '#VALUE!'],
    ['=Z999', '#REF!'],
    ['=A0', '#REF!'],
    ['=TRANSPOSE(A1:B2)', '#NAME?'],
    ['=constructor(1)', '#NAME?'],
    ['=ABS()', '#N/A'],
    ['=SQRT(-1)', '#NUM!'],
    ['=REPT("x",1e9)', '#VALUE!'],
    ['=1+', '#ERROR!'],
    ['=IFERROR(A4,0)', '#CYCLE!'],
  ])('%s shows %s', (formula, shown) => {
    expect(calculate([...ROWS, [formula, '', '', '']])[3][0]).toBe(shown);
  });

  it('adds up hours beyond a day', () => {
    expect(calculate([['8:00', '10:30', '14:15', '=SUM(A1:C1)', '=D1*24', '=SUM(A1,A1,A1)']])[0].slice(3)).toEqual([
      '32:45',
      '32.75',
      '24:00',
    ]);
  });

  it.each([
    ['=B1-A1', '8:30'],
    ['=A1-B1', '-8:30'],
    ['=B1-A1-C1', '8:00'],
    ['=SUM(C1)', '0:30'],
    ['=SUM(C1:D1)', '0:30:45'],
    ['=A1+(B1-A1)', '5:30:00 PM'],
    ['=(B1-A1)*24', '8.5'],
    ['=B1=TIME(17,30,0)', 'TRUE'],
  ])('tells a duration from a time of day: %s shows %s', (formula, shown) => {
    expect(calculate([['9:00', '17:30', '0:30', '0:00:45', formula]])[0][4]).toBe(shown);
  });

  it('marks a cycle and what depends on it, and nothing else', () => {
    expect(calculate([['=B1', '=A1+D1', '=A1', '=1']])).toEqual([['#CYCLE!', '#CYCLE!', '#CYCLE!', '1']]);
  });

  it('survives a long chain and deep brackets', () => {
    const chain = Array.from({ length: 5000 }, (_, row) => [row < 4999 ? `=A${row + 2}+1` : '1']);
    expect(calculate(chain)[0]).toEqual(['5000']);
    expect(calculate([[`=${'('.repeat(998)}1`, `=${'('.repeat(20_000)}1`]])).toEqual([['#ERROR!', '#ERROR!']]);
  });
});

it.each(Object.entries({ A: 0, Z: 25, AA: 26, BA: 52, AAA: 702 }))('names column %s', (name, index) => {
  expect([getColName(index), parseCellColName(name.toLowerCase())]).toEqual([name, index]);
});

it.each([
  ['=SUM( ', { start: 6 }],
  ['=1+B2', { start: 3, anchor: { row: 1, col: 1 } }],
  ['=SUM(B2: ', { start: 5, anchor: { row: 1, col: 1 }, isRangeBegun: true }],
  ['=A1 )', undefined],
  ['=1:', undefined],
  ['="a+', undefined],
  ['a+', undefined],
])('knows where a picked reference goes after %s', (text, slot) => {
  expect(getReferenceSlot(text, text.length)).toEqual(slot);
});

it('finds the references of a formula, with blanks in them and cut to the table', () => {
  const references = getCellReferences('=SUM( b2 : ZZZ99999 )+A0+Z9+LOG10(A1)-$A$1', { row: 3, col: 2 });
  expect(references.map(({ bounds, area, start, end }) => [boundsToRange(bounds), area, start, end])).toEqual([
    [[1, 1, 2, 1], 0, 6, 19],
    [[0, 0, 0, 0], 1, 34, 36],
    [[0, 0, 0, 0], 1, 38, 42],
  ]);
});

it('hands formulas the text of a cell whose type is for numbers', () => {
  const cells = ['PERCENTAGE', 'CURRENCY'].map((name) => ({ value: 'free', type: { name: name as CellTypeName } }));
  expect(getTableTexts([[...cells, { value: '=A1&B1' }]], 'en-US')[0][2]).toBe('freefree');
});

it('calculates an edited table anew only where the edit reaches', () => {
  const data = ['1', '=A1*2', '3', '=A3*2'].map((value) => [{ value }]);
  const before = getTableDisplay(data, 'en-US');
  const after = getTableDisplay(data.with(0, [{ value: '5' }]), 'en-US');
  expect(after.map(([{ text }]) => text)).toEqual(['5', '10', '3', '6']);
  expect(after.map(([cell], row) => cell === before[row][0])).toEqual([false, false, true, true]);
});

it.each(range(5))('shows after any edits what a table shows that is calculated from scratch: seed %i', (seed) => {
  const VALUES = [
    '',
    '3',
    '$4',
    'fig',
    '=A1+B2',
    '=C3*2',
    '=SUM(A1:C3)',
    '=SUM(B:B)',
    '=B4&"x"',
    '=ROWS(A:A)',
    '=1/A2',
  ];
  const pick = createDice(seed);
  let table: TableContent = { data: [[{ value: '1' }]], colWidthsGU: [10] };

  for (let step = 0; step < 200; step++) {
    const size = getTableSize(table.data);
    const axis = pick(2) ? 'row' : 'col';
    const [line, other] = [pick(size[axis]), pick(size[axis])];
    const [row, col, value] = [pick(size.row), pick(size.col), VALUES[pick(VALUES.length)]];

    const edit = pick(12);
    if (edit < 2 && size[axis] < 6) table = insertLines(table, axis, pick(size[axis] + 1), 1);
    else if (edit === 2) table = removeLines(table, axis, [line]);
    else if (edit === 3) table = moveLines(table, axis, { first: line, last: line }, other);
    else
      table = updateCells(table, [[row, col, row, col]], (cell) => createNewCellData(cell, value, { locale: 'en-US' }));

    expect(getTableDisplay(table.data, 'en-US')).toEqual(getTableDisplay(structuredClone(table.data), 'en-US'));
  }
});

describe('a table that calculates too much', () => {
  const fill = (getFormula: (row: number) => string) =>
    range(70).map((row) => range(52).map((col) => ({ value: col === 0 ? getFormula(row) : String(row - 35) })));

  it.each([
    ['rates of return', '=IRR(B1:AZ70)'],
    ['ranges that are read again and again', `=${'IFERROR(SUM(B1:AZ70),7)+'.repeat(60)}1`],
    ['long texts', `=${'LEN(LOWER(REPT("a",32767)))+'.repeat(40)}1`],
    ['patterns that nearly match', '=COUNTIF(REPT("a",32767),"*"&REPT("a",9000)&"b")'],
  ])('shows an error in the cells that go beyond what a table may read: %s', (_name, formula) => {
    const texts = getTableTexts(
      fill(() => formula),
      'en-US',
    );
    expect(texts[69].slice(0, 2)).toEqual(['#ERROR!', '34']);
  });

  it('shows the same whatever it was before', () => {
    const rates = fill((row) => (row < 40 ? '=IRR(B1:AZ70)' : '1'));
    const edit = (data: typeof rates, row: number, value: string) => data.with(row, data[row].with(0, { value }));
    const fewer = range(30).reduce((data, row) => edit(data, row, '1'), rates);
    const states = [rates, edit(rates, 50, '2'), fewer, edit(fewer, 1, '=IRR(B1:AZ70)'), rates];

    const shown = states.map((data) => getTableTexts(data, 'en-US'));
    expect(shown.map((texts) => texts.some(([first]) => first === '#ERROR!'))).toEqual([
      true,
      true,
      false,
      false,
      true,
    ]);
    expect(shown).toEqual(states.map((data) => getTableTexts(structuredClone(data), 'en-US')));
  });
});

it('brings the day up to date with every edit, also of other cells', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 4) });
  const data = ['=DAY(TODAY())', '=A1+1', 'fig'].map((value) => [{ value }]);
  getTableDisplay(data, 'en-US');
  vi.setSystemTime(new Date(2026, 2, 7));
  expect(getTableTexts(data.with(2, [{ value: 'vine' }]), 'en-US')).toEqual([['7'], ['8'], ['vine']]);
  vi.useRealTimers();
});

it.each([
  ['=LEN("(")+MIN(B1 ', 'en-US', '=LEN("(")+MIN(B1)'],
  ['=1,5*2', 'en-US', '=1,5*2'],
  ['=(1,5+2)*"1,5"', 'de-DE', '=(1.5+2)*"1,5"'],
  ['=MAX (1,5,(2,5))+2,5', 'de-DE', '=MAX (1,5,(2,5))+2.5'],
  ['=ROUND(B2*1,19;2)', 'de-DE', '=ROUND(B2*1.19;2)'],
  ['=IF(A1>DATEVALUE("5/6/2026"),"5/6/2026")', 'en-US', '=IF(A1>DATEVALUE("2026-05-06"),"5/6/2026")'],
  ['=IF(A1>DATEVALUE("5/6/2026"),"5/6/2026")', 'en-GB', '=IF(A1>DATEVALUE("2026-06-05"),"5/6/2026")'],
  ['=COUNTIF(A:A;">=5.6.2026")&"5.6.2026"', 'de-DE', '=COUNTIF(A:A;">=2026-06-05")&"5.6.2026"'],
  ['="5/6/2026" + 30&"5 May 2026"-1', 'en-US', '="2026-05-06" + 30&"5 May 2026"-1'],
])('stores %s typed in %s as %s', (typed, locale, stored) => {
  expect(toStoredFormula(typed, locale)).toBe(stored);
});
