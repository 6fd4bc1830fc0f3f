import { formatDateTimeText } from '../utils/dateText.ts';
import { getLocalNumberFormattingSymbols } from '../utils/localLanguageUtils.ts';
import { twoDigits } from '../utils/stringUtil.ts';
import { calculatedTables } from './calculatedTables.ts';
import { CELL_TYPE_DEFINITIONS, getDefaultTypeObject } from './cellTypes/cellTypeDefinitions.ts';
import { getClockTime, isValidDateNumber, toStoredDate, toUtcDate } from './cellTypes/dateNumbers.ts';
import { formatCellValue, formatTimePart } from './cellTypes/formatCellValue.ts';
import { toSignificant } from './cellTypes/tableInputNumberUtils.ts';
import { type Calculation, calculateTable } from './formula/calculateTable.ts';
import {
  getUnit,
  isError,
  isNumeric,
  isSameScalar,
  type Scalar,
  toNumber,
  toText,
  type Unit,
} from './formula/formulaValues.ts';
import { getRawTextFromCellContentString } from './tableCellContentStringUtils.ts';
import { getCellTypeName, isCellTypeNumeric, isFormulaCell } from './tableCellDataPropertyUtils.ts';
import type { CellFormattingOptions, CellTextAlignment, CellTypeObject, TableCell, TableData } from './tableTypes.ts';

/** A cell as it is shown. */
export type CellDisplay = {
  cell: TableCell;
  /** What formulas see in the cell; of a formula, the result. */
  result: Scalar;
  text: string;
  /** The type in which a number or a date is written. Nothing for a cell that shows text. */
  format?: CellTypeObject;
  alignment: CellTextAlignment;
};

const DATE_OPTIONS_BY_UNIT: Partial<Record<Unit['kind'], CellFormattingOptions>> = {
  date: {},
  dateTime: { hasTime: true, timeFormat: 'TWELVE_HOUR' },
  time: { hasTime: true, timeFormat: 'TWELVE_HOUR_SECONDS', dateFormat: 'NONE' },
};

/** The unit of a result decides its type. The cell's own type stands where it is of that kind, or there is no unit. */
function inferFormulaCellType(own: CellTypeObject | undefined, unit: Unit | undefined): CellTypeObject {
  if (!unit)
    return own && (own.name === 'DATE_TIME' || isCellTypeNumeric(own.name)) ? own : getDefaultTypeObject('NUMBER');

  const { kind, currency } = unit;
  if (kind in DATE_OPTIONS_BY_UNIT) {
    return own?.name === 'DATE_TIME' ? own : { ...getDefaultTypeObject('DATE_TIME'), ...DATE_OPTIONS_BY_UNIT[kind] };
  }
  if (own?.name === 'CURRENCY' || own?.name === 'PERCENTAGE') return own;
  return { ...getDefaultTypeObject(kind === 'currency' ? 'CURRENCY' : 'PERCENTAGE'), ...(currency && { currency }) };
}

/** What lies outside of a day is no time of it, either. */
function isDuration(result: Scalar) {
  const unit = getUnit(result);
  if (unit?.kind !== 'time') return unit?.kind === 'duration';
  const amount = toSignificant(toNumber(result));
  return amount < 0 || amount >= 1;
}

/** Hours and minutes, and seconds where there are any. */
function writeDuration(amount: number) {
  const seconds = Math.round(Math.abs(amount) * 86_400);
  const parts = [Math.floor(seconds / 3600), twoDigits(Math.floor(seconds / 60) % 60)];
  if (seconds % 60) parts.push(twoDigits(seconds % 60));
  return (amount < 0 && seconds > 0 ? '-' : '') + parts.join(':');
}

const isDateOrTime = (result: Scalar) => (getUnit(result)?.kind ?? '') in DATE_OPTIONS_BY_UNIT;

function getFormat(cell: TableCell, result: Scalar): CellTypeObject | undefined {
  if (!isNumeric(result) || isDuration(result)) return undefined;
  if (isFormulaCell(cell)) return inferFormulaCellType(cell.type, getUnit(result));
  const name = getCellTypeName(cell);
  return (isDateOrTime(result) ? name === 'DATE_TIME' : isCellTypeNumeric(name)) ? cell.type : undefined;
}

/** A stored number with the decimal sign of the locale. Percentages may be stored with commas between the thousands. */
export const writeInLocale = (number: string, locale: string) =>
  number.replaceAll(',', '').replace('.', getLocalNumberFormattingSymbols(locale).decimalSeparator);

function getText(cell: TableCell, result: Scalar, format: CellTypeObject | undefined, locale: string) {
  if (isError(result)) return result.code;
  if (format) return formatCellValue(toNumber(result), format, locale);
  if (isDuration(result)) return writeDuration(toNumber(result));
  return isFormulaCell(cell) ? toText(result) : getRawTextFromCellContentString(cell.value);
}

function getCellTextAlignment(cell: TableCell, result: Scalar): CellTextAlignment {
  if (cell.textAlignment) return cell.textAlignment;
  const name = getCellTypeName(cell);
  const goesByType = result === null || name === 'TEXT' || name === 'CHECKBOX';
  if (goesByType) return CELL_TYPE_DEFINITIONS[name]?.alignment ?? 'LEFT';
  return isNumeric(result) ? 'RIGHT' : 'LEFT';
}

const knownDisplays = new WeakMap<TableCell, { locale: string; display: CellDisplay }>();

/** Answers the same object as long as the cell shows the same. */
function getCellDisplay(cell: TableCell, result: Scalar, locale: string): CellDisplay {
  const known = knownDisplays.get(cell);
  if (known?.locale === locale && isSameScalar(known.display.result, result)) return known.display;

  const format = getFormat(cell, result);
  const text = getText(cell, result, format, locale);
  const display = { cell, result, format, text, alignment: getCellTextAlignment(cell, result) };
  knownDisplays.set(cell, { locale, display });
  return display;
}

type ShownTable = Calculation & { cells: CellDisplay[][] };

/** The last state of a table, found by every row that it ever had: an edit leaves most rows the objects they were. */
const shownTables = new WeakMap<TableCell[], { last?: ShownTable }>();

function findShownTable(data: TableData) {
  const found = data.map((line) => shownTables.get(line)).find(Boolean) ?? {};
  for (const line of data) if (!shownTables.has(line)) shownTables.set(line, found);
  return found;
}

/**
 * A table is calculated once for each of its states, whoever asks, and then only where it differs from the last. One
 * whose formulas ask for the day is calculated for each day. The time zone is that of the reader, if not that of here.
 */
export function getTableDisplay(data: TableData, locale: string, timeZone?: string): CellDisplay[][] {
  const known = calculatedTables.get(data);
  const isOfToday = known?.day === undefined || known.day === Math.floor(getClockTime(timeZone));
  if (known?.locale === locale && isOfToday) return known.cells;

  const shown = findShownTable(data);
  const { last } = shown;
  const time = getClockTime(timeZone);
  const calculation = calculateTable(data, locale, time, last);
  const { values, order } = calculation;
  const cells = data.map((line, row) =>
    last?.locale === locale && line === last.data[row] && values[row] === last.values[row]
      ? last.cells[row]
      : line.map((cell, col) => getCellDisplay(cell, values[row][col], locale)),
  );
  shown.last = { ...calculation, cells };
  const asksForDay = order.sound.some(({ isVolatile }) => isVolatile);
  calculatedTables.set(data, { locale, cells, day: asksForDay ? Math.floor(time) : undefined });
  return cells;
}

export const getTableTexts = (data: TableData, locale: string) =>
  getTableDisplay(data, locale).map((cells) => cells.map(({ text }) => text));

/** The cell with its formula's result in place of the formula. */
export function withResultAsValue({ cell, result, format, text }: CellDisplay): TableCell {
  if (!isFormulaCell(cell)) return cell;
  if (!format) return { ...cell, value: text || null };
  const amount = toSignificant(toNumber(result));
  const isDate = format.name === 'DATE_TIME' && isValidDateNumber(amount);
  return { ...cell, type: format, value: isDate ? toStoredDate(amount) : String(amount) };
}

/** A date as this user would type it; without one, its time alone. */
export function getTypedDateText(amount: number, options: CellFormattingOptions, locale: string) {
  const { dateFormat, hasTime, hasSeconds } = options;
  if (dateFormat !== 'NONE') {
    return formatDateTimeText(toUtcDate(amount), { hasTime, hasSeconds, useTwelveHour: true }, locale);
  }
  return formatTimePart(amount, hasSeconds ? 'TWENTY_FOUR_HOUR_SECONDS' : 'TWENTY_FOUR_HOUR', 'en-US');
}

/** A stored number or date as this user would type it, with all its digits. Nothing for any other cell. */
export function getTypedValueText({ cell, result, format }: CellDisplay, locale: string): string | undefined {
  // Without a type, what looks like a number may be a text to this user, as the day "24.12" is in German.
  if (!format || !isNumeric(result) || isFormulaCell(cell)) return undefined;
  const amount = toNumber(result);
  if (format.name === 'PERCENTAGE') return writeInLocale(`${toSignificant(amount * 100)}%`, locale);
  if (format.name !== 'DATE_TIME') return writeInLocale(String(amount), locale);
  return isValidDateNumber(amount) ? getTypedDateText(amount, format, locale) : undefined;
}
