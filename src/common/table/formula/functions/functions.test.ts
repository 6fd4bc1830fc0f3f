/*
 * Runs formulas through a whole small table and compares the text a reader would see, so units,
 * rounding and locale are tested along with the arithmetic. calculateFor puts the formula into the
 * row below the given data, which decides what references such as A1 mean in each group of cases.
 * The groups cover number formats, locales, mixed functions on sample data, workdays and weeks,
 * and finance; one test sweeps through the registered functions with odd arguments.
 */
import { expect, it } from 'vitest';
import { getTableTexts } from '../../tableCellFormattingUtils.ts';
import { FORMULA_FUNCTIONS } from '../formulaFunctions.ts';

/** The formula's result, as shown to a reader in the first cell below these rows. */
function calculateFor(locale: string, formula: string, ...rows: string[][]) {
  // Rows are filled up to three columns, and an empty text becomes null, an empty cell. Without
  // data rows the formula itself stands in A1.
  const cells = [...rows, [formula]].map((texts) => [0, 1, 2].map((col) => ({ value: texts[col] || null })));
  return getTableTexts(cells, locale)[rows.length][0];
}

const calculate = (formula: string, ...rows: string[][]) => calculateFor('en-US', formula, ...rows);

// Some cases pin down carrying: 9.6 in "0E+0" rounds to 10 and has to become 1E+1, and 999960 in
// "##0.0E+0" rounds from 999.96 to 1000.0, so the exponent moves on to 6. In fractions, 1.3 is 9/7
// because the denominator has one digit, "# ?/8" keeps 2/8 unreduced, and 2.96 leaves blanks where
// the fraction would stand. Under the condition [<0] the minus sign is dropped, but under [<10] it
// stays.
it.each([
  ['1234.567', '#,##0.00', '1,234.57'],
  ['0.285', '0.0%', '28.5%'],
  ['1.005', '0.00', '1.01'],
  ['-7.5', '$#,##0.00', '-$7.50'],
  ['-7.5', '0.0;(0.0)', '(7.5)'],
  ['0', '0;-0;"none"', 'none'],
  ['5', '000', '005'],
  ['5', '0 EUR', '5 EUR'],
  ['5', '"some"', 'some'],
  ['5.25', 'General', '5.25'],
  ['1234567890', '(000) 000-0000', '(123) 456-7890'],
  ['12200000', '0.00E+00', '1.22E+07'],
  ['0.000999', '0.0E+0', '1.0E-3'],
  ['1234567', '#,##0,"k"', '1,235k'],
  ['1234567', '0.0,,"M"', '1.2M'],
  ['0.5', '#.##', '.5'],
  ['12', '#,##0', '12'],
  ['1e21', '0', '1000000000000000000000'],
  ['"fig"', '0.00', 'fig'],
  ['"fig"', '0;0;0;"a "@', 'a fig'],
  ['DATE(2024,3,4)', 'dddd, d mmmm yyyy', 'Monday, 4 March 2024'],
  ['DATE(2024,3,4)', 'dd/mm/yy', '04/03/24'],
  ['DATE(2024,3,4)+TIME(15,7,9)', 'ddd mmm m/d h:mm AM/PM', 'Mon Mar 3/4 3:07 PM'],
  ['TIME(15,7,9)', 'hh:mm:ss', '15:07:09'],
  ['1.5', '[h]:mm', '36:00'],
  ['1234.5', '0E+0', '1E+3'],
  ['9.6', '0E+0', '1E+1'],
  ['0', '0E+0', '0E+0'],
  ['12200000', '##0.0E+0', '12.2E+6'],
  ['0.00012345', '##0.0E+0', '123.5E-6'],
  ['999960', '##0.0E+0', '1.0E+6'],
  ['4.34', '# ?/?', '4 1/3'],
  ['-5.25', '# ??/??', '-5  1/4 '],
  ['0.5', '# ?/?', ' 1/2'],
  ['2.96', '# ?/?"x"', '3    x'],
  ['0', '# ?/?"x"', '0    x'],
  ['1.3', '?/?', '9/7'],
  ['1.3', '# ?/8', '1 2/8'],
  ['5551234', '[<=9999999]###-####;(###) ###-####', '555-1234'],
  ['1234567898', '[<=9999999]###-####;(###) ###-####', '(123) 456-7898'],
  ['-3', '[<0](0);[>=10]"many";0', '(3)'],
  ['-3', '[<10]0.0;"many"', '-3.0'],
  ['12', '[<0](0);[>=10]"many";0', 'many'],
  ['1234.5', '#,#', '1,235'],
  ['1234.5', '0,00', '1234.50'],
])('TEXT(%s,"%s") is %s', (value, format, shown) => {
  // Quotes inside the format are doubled, because the format is itself a quoted text in the
  // formula.
  expect(calculate(`=TEXT(${value},"${format.replaceAll('"', '""')}")`)).toBe(shown);
});

// The same text can mean different dates: ">1/2/2025" is after 1 February in en-GB, which leaves
// one of the two dates, and after 2 January in en-US, which leaves both. Hence the results begin
// with 1 and 2, followed by the year 2024. In Russian the month takes another form after a day
// than alone.
it.each([
  ['de-DE', '=TEXT(A1;"0,00")', '1234,50'],
  ['de-DE', '=TEXT(A1;"#.##0,00 €")', '1.234,50 €'],
  ['de-DE', '=TEXT(A1;"0,000")&TEXT(A1;"#.##0")', '1234,5001.235'],
  ['de-DE', '=TEXT(A1;"0,0E+0")', '1,2E+3'],
  ['de-DE', '=TEXT(A1;"[<=0,5]0,0;0,0.k")', '1,2k'],
  // Written by somebody with English numbers
  ['de-DE', '=TEXT(A1,"0.00")&" "&TEXT(A1,"#,##0")&" "&TEXT(A1,"#,##0.0,")', '1234,50 1.235 1,2'],
  ['fr-FR', '=TEXT(A1;"# ##0,00")&TEXT(A1;"# ?/?")', '1\u202f234,501234 1/2'],
  ['de-CH', `=TEXT(A1;"#'##0.00")`, `1'234.50`],
  ['de-DE', '=FIXED(A1)&" "&FIXED(A1;3;TRUE)&" "&FIXED(A1;0)', '1.234,50 1234,500 1.235'],
  ['de-DE', '=A1&" kg"', '1234,5 kg'],
  ['de-DE', '=TEXT(DATE(2024;3;4);"dddd, d. mmmm yyyy")', 'Montag, 4. März 2024'],
  ['de-DE', '=TEXT(DATE(2024;12;4);"ddd mmm mmmmm")', 'Mi Dez D'],
  ['ru-RU', '=TEXT(DATE(2024;3;4);"d mmmm")&TEXT(DATE(2024;3;4);", mmmm")', '4 марта, март'],
  ['ja-JP', '=TEXT(DATE(2024,3,4),"mmmmd日")', '3月4日'],
  ['de-DE', '=VALUE(FIXED(A1))+TEXT(A1;"0,00")*2+"0.5"', '3704'],
  ['de-DE', '=COUNTIF(A1:B1;">"&(A1-0.1))&COUNTIF(A1:B1;">1.234,4")&COUNTIF(A1:B1;"<1.5")', '111'],
  ['de-DE', '=COUNTIF(A2:B2;">31.1.2025")&COUNTIF(A2:B2;"1.2.25")&COUNTIF(C2;">12:00")', '211'],
  ['en-GB', '=COUNTIF(A2:B2,">1/2/2025")&YEAR("31/12/2024")', '12024'],
  ['en-US', '=COUNTIF(A2:B2,">1/2/2025")&YEAR("12/31/2024")', '22024'],
  // Written by somebody who puts the month first
  ['de-DE', '=DATEVALUE("12/31/2024")', '31.12.2024'],
])('for a reader in %s, %s is %s', (locale, formula, shown) => {
  // The locale cases share these rows: numbers in A1 and B1, dates in A2 and B2, a time in C2.
  expect(calculateFor(locale, formula, ['1234.5', '1.25'], ['2025-02-01', '2025-02-03', '12:30'])).toBe(shown);
});

/**
 * Column A repeats 4 for ties and modes, column B ascends, and column C mixes text, a control
 * character, a truth value and, in C4, an empty cell.
 */
const SAMPLE = [
  ['1', '3', 'b'],
  ['2', '5', 'a\u0007b'],
  ['4', '8', 'TRUE'],
  ['4', '9', ''],
];

// With four rows of data the formula stands in A5, so ROW() is 5, and ROW(A5) has to answer
// without reading its own cell. RANK gives 1 for the tied 4, 3 for the 2 counted from the top and
// 2 counted from the bottom. CORREL over A3:A4 divides by zero because both values are 4.
it.each([
  ['=FIXED(1234.567,1)&" "&FIXED(-1234.567,-1)&" "&FIXED(44.332,2,TRUE)', '1,234.6 -1,230 44.33'],
  ['=CHAR(65)&CODE("A")&CHAR(128512)&CODE("😀x")', 'A65😀128512'],
  ['=CLEAN(C2)&T(C1)&T(A1)', 'abb'],
  ['=N(A3)+N(C3)+N(C1)', '5'],
  ['=N(DATE(2024,3,4))+N(1)', '45356'],
  ['=CHAR(0)', '#VALUE!'],
  ['=TEXT(1E300,"0.0000000000")&TEXT(2,REPT("%",200))', '#NUM!'],
  ['=TEXT(1,REPT("m",300))', '#VALUE!'],
  ['=RANK(4,A1:A4)&RANK(2,A1:A4)&RANK(2,A1:A4,1)', '132'],
  ['=RANK(3,A1:A4)', '#N/A'],
  ['=MODE(A1:A4)&MODE(5,3,3,5)', '43'],
  ['=MODE(B1:B4)', '#N/A'],
  ['=QUARTILE(A1:A4,1)&"/"&QUARTILE(A1:A4,4)', '1.75/4'],
  ['=QUARTILE(A1:A4,5)', '#NUM!'],
  ['=ROUND(GEOMEAN(4,5,8,7,11,4,3),6)', '5.476987'],
  ['=GEOMEAN(1,0)', '#NUM!'],
  ['=ROUND(CORREL(A1:A4,B1:B4),6)', '0.988538'],
  ['=CORREL(A3:A4,B3:B4)', '#DIV/0!'],
  ['=CORREL(A1:A4,B1:B3)', '#N/A'],
  ['=SUMXMY2(A1:A4,B1:B3)', '#N/A'],
  ['=SUMPRODUCT(A1:A4,B1:B3)', '#VALUE!'],
  ['=ROW()&COLUMN(C2)&ROW(B3:C9)&ROW(A5)', '5335'],
  ['=ROUND(ATAN2(1,1),4)&ROUND(ATAN2(-1,-1),4)', '0.7854-2.3562'],
  ['=ATAN2(0,0)', '#DIV/0!'],
  ['=GCD(24,36,60)&" "&LCM(4,6,10)&" "&LCM(5,0)', '12 60 0'],
  ['=GCD(C4)&LCM(C4)&GCD(C4,8)', '008'],
  ['=GCD(-1)', '#NUM!'],
  ['=LCM(1E300,9999999999,7)', '#NUM!'],
  ['=FACT(5)&FACT(0)&FACT(1.9)', '12011'],
  ['=FACT(171)', '#NUM!'],
  ['=COMBIN(8,2)&" "&COMBIN(52,5)&" "&COMBIN(3,0)', '28 2598960 1'],
  ['=COMBIN(2,3)', '#NUM!'],
])('%s is %s', (formula, shown) => {
  expect(calculate(formula, ...SAMPLE)).toBe(shown);
});

// An error shown in the cell counts as an answer; the test fails only if calculating throws.
it('answers for every function, however odd the arguments', () => {
  // takesCount limits the trials to the numbers of arguments, from 0 to 4, that the function
  // accepts.
  for (const [name, { takesCount }] of FORMULA_FUNCTIONS)
    for (const argument of ['C4', 'A1:C4', '""', '"fig"', '-1', '1E300', '1/0'])
      for (const count of [0, 1, 2, 3, 4].filter(takesCount)) {
        // Joining the array into the text puts commas between the arguments; for a count of 0 the
        // parentheses stay empty.
        const formula = `=${name}(${Array(count).fill(argument)})`;
        // The formula is passed as the message, so a failure names the function and arguments that
        // caused it.
        expect(() => calculate(formula, ...SAMPLE), formula).not.toThrow();
      }
});

// 9 March 2024 is a Saturday, so these cases start on a weekend in both directions. A date that is
// the whole result appears in the reader's format, but joined with "&" it appears as 2024-03-11.
it.each([
  ['=WORKDAY(DATE(2008,10,1),151)', '4/30/2009'],
  ['=WORKDAY(DATE(2008,10,1),151,A1:A3)', '5/5/2009'],
  ['=WORKDAY(DATE(2024,3,9),1)&WORKDAY(DATE(2024,3,9),5)', '2024-03-112024-03-15'],
  ['=WORKDAY(DATE(2024,3,9),-1)&WORKDAY(DATE(2024,3,11),-6)', '2024-03-082024-03-01'],
  ['=WORKDAY(DATE(2024,3,9),0)', '3/9/2024'],
  ['=NETWORKDAYS(DATE(2008,11,24),DATE(2008,12,5),A1:A3)', '8'],
  ['=WEEKNUM(DATE(2012,3,9))&" "&WEEKNUM(DATE(2012,3,9),2)&" "&WEEKNUM(DATE(2012,1,1),21)', '10 11 52'],
  ['=ISOWEEKNUM(DATE(2012,3,9))&" "&ISOWEEKNUM(DATE(2020,12,31))&" "&ISOWEEKNUM(DATE(2024,12,30))', '10 53 1'],
  ['=ROUND(YEARFRAC(DATE(2012,1,1),DATE(2012,7,30)),8)', '0.58055556'],
  ['=ROUND(YEARFRAC(DATE(2012,7,30),DATE(2012,1,1),1),8)', '0.57650273'],
  ['=ROUND(YEARFRAC(DATE(2012,1,1),DATE(2012,7,30),3),8)', '0.57808219'],
  ['=YEARFRAC(DATE(2023,3,1),DATE(2024,3,1),1)*366', '366'],
  ['=YEARFRAC(DATE(2024,1,31),DATE(2024,3,31))*360&" "&YEARFRAC(DATE(2024,2,29),DATE(2024,3,31),4)*360', '60 31'],
])('%s is %s', (formula, shown) => {
  // A1:A3 are the holidays, three dates that fall on workdays.
  expect(calculate(formula, ['2008-11-26'], ['2008-12-04'], ['2009-01-21'])).toBe(shown);
});

// IRR over A2:A6 sees positive values only, so no rate makes the sum zero. Interest and principal
// of a period must add up to the payment; the rounding to 9 places absorbs floating-point noise.
it.each([
  ['=IRR(A1:A5)', '-2.12%'],
  ['=IRR(A1:A6)', '8.66%'],
  ['=IRR(A1:A3,-10%)', '-44.35%'],
  ['=IRR(A2:A6)', '#NUM!'],
  ['=RATE(48,-200,8000)', '0.77%'],
  ['=RATE(10,0,-1000,2000)', '7.18%'],
  ['=ROUND(NPER(12%/12,-100,-1000,10000,1),7)', '59.6738657'],
  ['=ROUND(NPER(1%,-100,-1000),7)', '-9.578594'],
  ['=NPER(0,-100,1000)', '10'],
  ['=ROUND(IPMT(10%/12,1,36,8000),2)&ROUND(IPMT(10%,3,3,8000),2)', '-66.67-292.45'],
  ['=ROUND(PPMT(10%/12,1,24,2000),2)&ROUND(PPMT(8%,10,10,200000),2)', '-75.62-27598.05'],
  ['=ROUND(IPMT(5%,2,4,1000,0,1)+PPMT(5%,2,4,1000,0,1)-PMT(5%,4,1000,0,1),9)', '0'],
  ['=IPMT(10%,4,3,8000)', '#NUM!'],
  ['=SLN(30000,7500,10)', '2250'],
])('%s is %s', (formula, shown) => {
  // Each value becomes a row of its own, so the first payment out is A1 and the returns are A2 to
  // A6.
  const values = ['-70000', '12000', '15000', '18000', '21000', '26000'];
  expect(calculate(formula, ...values.map((value) => [value]))).toBe(shown);
});
