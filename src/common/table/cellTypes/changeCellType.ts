import { getUnitOfType } from '../formula/calculateTable.ts';
import {
  getUnit,
  isDateUnit,
  isNumeric,
  isTimeUnit,
  type Scalar,
  toNumber,
  withUnit,
} from '../formula/formulaValues.ts';
import { getRawTextFromCellContentString } from '../tableCellContentStringUtils.ts';
import { getCellTypeName, isCellTypeNumeric, isFormulaCell } from '../tableCellDataPropertyUtils.ts';
import { type CellDisplay, writeInLocale } from '../tableCellFormattingUtils.ts';
import { withPlainValue } from '../tableCellTextUtils.ts';
import type { CellFormattingOptions, CellTypeName, InputSettings, TableCell } from '../tableTypes.ts';
import { CELL_TYPE_DEFINITIONS, getDefaultTypeObject } from './cellTypeDefinitions.ts';
import { formatCellAsType } from './tableCellTypeUtils.ts';
import { stringShouldFormatAsType } from './tableInputGeneralUtils.ts';

/** What formulas see in the cell; in a text, what they would see if this user had typed it. */
function readAnew({ cell, result }: CellDisplay, settings: InputSettings): Scalar {
  const isText = !isFormulaCell(cell) && (getCellTypeName(cell) === 'TEXT' || typeof result === 'string');
  const typed = isText && stringShouldFormatAsType(getRawTextFromCellContentString(cell.value), settings);
  return typed ? withUnit(typed.amount, getUnitOfType({ name: typed.newCellType, ...typed.otherTypeOptions })) : result;
}

/** Any number may take any numeric type, only a date the date type, and only a truth value a checkbox. */
export function cellTypeUpdateShouldHappen(display: CellDisplay, name: CellTypeName, settings: InputSettings) {
  const result = readAnew(display, settings);
  if (name === 'TEXT' || name === 'AUTO' || result === null) return true;
  if (name === 'CHECKBOX') return typeof result === 'boolean';
  const isDate = isDateUnit(getUnit(result)) || isTimeUnit(getUnit(result));
  return isNumeric(result) && isDate !== isCellTypeNumeric(name);
}

/** The cell after a user chose its type; as it was when its value does not fit. */
export function updateCellType(display: CellDisplay, name: CellTypeName, settings: InputSettings): TableCell {
  const { cell, format, text } = display;
  const result = readAnew(display, settings);
  if (getCellTypeName(cell) === name || !cellTypeUpdateShouldHappen(display, name, settings)) return cell;

  const { type: _previous, ...untyped } = cell;
  if (name === 'AUTO') {
    // What a text says counts again as if it were typed now. So does a number that this user writes with a comma.
    const isNumber = cell.value && format && isCellTypeNumeric(format.name) && !isFormulaCell(cell);
    const value = isNumber ? writeInLocale(getRawTextFromCellContentString(cell.value), settings.locale) : cell.value;
    const isRetyped = getCellTypeName(cell) === 'TEXT' || value !== cell.value;
    return isRetyped ? formatCellAsType({ ...untyped, value }, settings) : untyped;
  }

  const currency = name === 'CURRENCY' && (getUnit(result)?.currency ?? settings.currency);
  const type = format?.name === name ? format : { ...getDefaultTypeObject(name), ...(currency && { currency }) };
  if (isFormulaCell(cell) || cell.value === null) return { ...cell, type };
  if (name === 'TEXT') return { ...cell, type, value: format ? text : cell.value };

  const plain = withPlainValue(untyped, getRawTextFromCellContentString(cell.value));
  if (name === 'DATE_TIME') return formatCellAsType(plain, settings);
  return { ...plain, type, value: isNumeric(result) ? String(toNumber(result)) : String(result) };
}

/** Takes those of the options that the cell's type has. */
export function updateCellTypeFormat(cell: TableCell, options: CellFormattingOptions): TableCell {
  const own = CELL_TYPE_DEFINITIONS[getCellTypeName(cell)]?.formattingOptions ?? {};
  const taken = Object.entries(options).filter(([key]) => key in own);
  return cell.type ? { ...cell, type: { ...cell.type, ...Object.fromEntries(taken) } } : cell;
}
