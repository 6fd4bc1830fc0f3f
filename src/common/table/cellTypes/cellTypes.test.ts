import { expect, it } from 'vitest';
import { getTableDisplay, getTypedValueText } from '../tableCellFormattingUtils.ts';
import type { CellTypeName, TableCell } from '../tableTypes.ts';
import { updateCellType } from './changeCellType.ts';
import { createNewCellData } from './tableCellTypeUtils.ts';

const type = (text: string, locale = 'en-US', cell: TableCell = { value: null }) =>
  createNewCellData(cell, text, { locale });
const show = (cell: TableCell, locale = 'en-US') => getTableDisplay([[cell]], locale)[0][0];

it.each([
  ['1.000,5', 'de-DE', 'NUMBER', '1000.5'],
  ['-1,000', 'en-US', 'NUMBER', '-1000'],
  ['1.000,5%', 'de-DE', 'PERCENTAGE', '1,000.5%'],
  ['-£12', 'en-US', 'CURRENCY', '-12'],
  ['(€1.200,50)', 'de-DE', 'CURRENCY', '-1200.5'],
  [' $ (1,234.50)', 'en-US', 'CURRENCY', '-1234.5'],
  [' $ -   ', 'en-US', 'CURRENCY', '0'],
  [' -   € ', 'de-DE', 'CURRENCY', '0'],
  ['−1 000,5', 'sv-SE', 'NUMBER', '-1000.5'],
  ['\u200e-3', 'he-IL', 'NUMBER', '-3'],
  ['₹12,34,567.5', 'en-IN', 'CURRENCY', '1234567.5'],
  ['12 345 €', 'en-US', 'CURRENCY', '12345'],
  ['0.50', 'en-US', 'NUMBER', '0.5'],
  ['1.234,56', 'de-AT', 'NUMBER', '1234.56'],
  ['€ 2.000,00', 'de-AT', 'CURRENCY', '2000'],
  ['1.500 €', 'en-DE', 'CURRENCY', '1500'],
  ['1\u00a0234,50\u00a0zł', 'pl-PL', 'CURRENCY', '1234.5'],
  ['1’234.50', 'de-CH', 'NUMBER', '1234.5'],
  ['CHF 12.50', 'de-CH', 'CURRENCY', '12.5'],
  ['12,50 EUR', 'de-DE', 'CURRENCY', '12.5'],
  ['1.100,50 kr.', 'da-DK', 'CURRENCY', '1100.5'],
  ['１２３', 'ja-JP', 'NUMBER', '123'],
  ['－１，２３４．５％', 'ja-JP', 'PERCENTAGE', '-1,234.5%'],
  ['￥１，２００', 'ja-JP', 'CURRENCY', '1200'],
  ['２０２４/３/４', 'ja-JP', 'DATE_TIME', '2024-03-04'],
  ['١٬٢٣٤٫٥', 'ar-EG', 'NUMBER', '1234.5'],
  ['۱٬۲۳۴٫۵٪', 'el-GR', 'PERCENTAGE', '1,234.5%'],
  ['๑๒๓', 'th-TH', 'NUMBER', '123'],
  ['03/04/2024', 'en-US', 'DATE_TIME', '2024-03-04'],
  ['03/04/2024 3pm', 'en-GB', 'DATE_TIME', '2024-04-03 15:00'],
  ['Mon, 5 Jan 26 09:30 GMT+0100', 'en-US', 'DATE_TIME', '2026-01-05 09:30'],
  ['24. Dez 2026 15:04', 'de-DE', 'DATE_TIME', '2026-12-24 15:04'],
  ['24 декабря 2026', 'ru-RU', 'DATE_TIME', '2026-12-24'],
])('stores %s typed in %s as a %s', (text, locale, name, value) => {
  expect(type(text, locale)).toMatchObject({ value, type: { name } });
});

const TEXTS = [
  '1,00',
  '(3)',
  'Ann (3)',
  '-',
  '--',
  '-%',
  'Q1',
  'Call Ann on May 5',
  '1.2.10',
  '2/31/2024',
  '12345678901234567890',
];
const CODES = ['0170 1234567', '007', '0 170', '+49 170 123 456', '1 2 3', '12 50', '12 € 50'];

it.each([
  ['＝ＳＵＭ（Ａ１，"Ａ"）', '=SUM(A1,"Ａ")'],
  ['=۱۲٫۵+SUM(A1,"۳")', '=12.5+SUM(A1,"۳")'],
])('takes the formula %s as %s', (typed, value) => {
  expect(type(typed)).toEqual({ value });
});

it.each([...TEXTS, ...CODES])('leaves %s a text', (text) => {
  expect(type(text)).toEqual({ value: text });
});

it.each([
  // It would make 125 of an English number.
  ['0.125', 'de-DE'],
  ['Set 1', 'pt-PT'],
  ['1 set', 'pt-PT'],
  ['31. Februar 2026', 'de-DE'],
])('leaves %s a text that is typed in %s', (text, locale) => {
  expect(type(text, locale)).toEqual({ value: text });
});

it('takes the rupees of an Indian for Indian ones', () => {
  const cell = createNewCellData({ value: null }, 'Rs. 100', { locale: 'en-IN', currency: 'INR' });
  expect(cell).toMatchObject({ value: '100', type: { currency: 'INR' } });
});

it('takes only the code of the chosen currency for one, beside a few common ones', () => {
  const typeFor = (currency?: string) => createNewCellData({ value: null }, 'TOP 10', { locale: 'en-US', currency });
  expect([typeFor().value, typeFor('TOP').value]).toEqual(['TOP 10', '10']);
});

it.each([
  ['ar-EG', 'EGP'],
  ['bg-BG', 'BGN'],
  ['en-ZA', 'ZAR'],
])('reads an amount as it shows it in %s, if the currency is the chosen one', (locale, currency) => {
  const { text } = show({ value: '12.5', type: { name: 'CURRENCY', currency } }, locale);
  const cell = createNewCellData({ value: null }, text, { locale, currency });
  expect(cell).toMatchObject({ value: '12.5', type: { currency } });
});

it.each(['24. Dezember 2026', 'Donnerstag, 24. Dezember 2026'])('shows %s as it was typed', (text) => {
  expect(show(type(text, 'de-DE'), 'de-DE').text).toBe(text);
});

it('reads a stored number alike in every locale', () => {
  expect(show(type('1.234'), 'de-DE')).toMatchObject({ result: 1.234, text: '1,234' });
});

it('opens a day that is typed as "24.12" in German with its point', () => {
  const content = getTypedValueText(show(type('24.12', 'de-DE'), 'de-DE'), 'de-DE');
  expect(content, 'the value as it was typed').toBeUndefined();
});

it.each(['0.125', '$7.5', '12.5%', '3/4/2024', '3/4/2024 1:05:09 pm'])(
  'gives %s back for editing unchanged',
  (text) => {
    const cell = type(text);
    for (const locale of ['en-US', 'de-DE', 'fr-FR']) {
      expect(type(getTypedValueText(show(cell, locale), locale) ?? '', locale, cell).value).toBe(cell.value);
    }
  },
);

it.each([
  ['€1', '7', '€7.00'],
  ['$1', '€7', '€7.00'],
  ['1%', '7', '700%'],
  ['1%', 'abc', 'abc'],
  ['3/4/2024', '5', '5'],
  ['3/4/2024', '7/15', `7/15/${new Date().getFullYear()}`],
  ['9:00', '9-12', '9-12'],
  ['9:00', '7/15', `7/15/${new Date().getFullYear()}`],
])('shows a cell that held %s and is given %s as %s', (before, typed, shown) => {
  expect(show(type(typed, 'en-US', type(before))).text).toBe(shown);
});

it.each(['8.10', '10.00'])('leaves the time %s as it is typed in a German cell for times', (text) => {
  const cell = type(text, 'de-DE', type('9:30', 'de-DE'));
  expect(show(cell, 'de-DE').text).toBe(text);
});

it.each<[string, CellTypeName, Partial<TableCell>]>([
  ['50%', 'NUMBER', { value: '0.5', type: { name: 'NUMBER' } }],
  ['$1200', 'TEXT', { value: '$1,200.00', type: { name: 'TEXT' } }],
  ['TRUE', 'CHECKBOX', { value: 'true', type: { name: 'CHECKBOX' } }],
  ['12', 'DATE_TIME', { value: '12', type: { name: 'NUMBER' } }],
])('changes %s to %s where that fits', (text, name, expected) => {
  expect(updateCellType(show(type(text)), name, { locale: 'en-US' })).toMatchObject(expected);
});

it.each([
  ['12,5', 'NUMBER', '12.5'],
  ['€1.234', 'CURRENCY', '1234'],
  ['€1.234', 'AUTO', '1234'],
] as const)('makes %s a number again after it was a text, as %s', (typed, name, value) => {
  const settings = { locale: 'de-DE' };
  const text = updateCellType(show(type(typed, 'de-DE'), 'de-DE'), 'TEXT', settings);
  expect(updateCellType(show(text, 'de-DE'), name, settings).value).toBe(value);
});

it.each([
  ['12,50 €', '12,5'],
  ['Ash, Elm etc.', 'Ash, Elm etc.'],
  // With a bold word or the like.
  ['@@qv-draft-js:{"blocks":[{"text":"12.50","entityRanges":[]}]}', '12,5'],
])('keeps the comma of %s in a column of amounts that is made automatic', (typed, text) => {
  const settings = { locale: 'de-DE' };
  const amount = type(typed, 'de-DE', { value: null, type: { name: 'CURRENCY' } });
  expect(show(updateCellType(show(amount, 'de-DE'), 'AUTO', settings), 'de-DE').text).toBe(text);
});

it('stores a text that is made a date in the form that every locale reads alike', () => {
  const shown = show({ value: '03/04/2024', type: { name: 'TEXT' } }, 'en-GB');
  expect(updateCellType(shown, 'DATE_TIME', { locale: 'en-GB' }).value).toBe('2024-04-03');
});
