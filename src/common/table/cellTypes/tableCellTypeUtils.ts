import { uniq } from 'es-toolkit';
import { toStoredFormula } from '../formula/formulaTyping.ts';
import { getRawTextFromCellContentString } from '../tableCellContentStringUtils.ts';
import {
  getCellTypeName,
  isCellTypeCheckbox,
  isCellTypeNumeric,
  isFormula,
  isFormulaCell,
} from '../tableCellDataPropertyUtils.ts';
import type { CellTypeName, CellTypeObject, InputSettings, TableCell } from '../tableTypes.ts';
import { getDefaultTypeObject } from './cellTypeDefinitions.ts';
import { addThisYear, getDateTimeTypeOptions } from './tableInputDateUtils.ts';
import { stringShouldFormatAsType } from './tableInputGeneralUtils.ts';
import { toWesternKeys } from './tableInputNumberUtils.ts';

/** A bare number leaves a currency or a percentage what it is; everything else brings its own type. */
const shouldUpdateCellType = (current: CellTypeName, recognised: CellTypeName) =>
  current !== recognised && !(recognised === 'NUMBER' && isCellTypeNumeric(current));

/** The cell after its value was typed. The very same cell when the value is no number and no date. */
export function formatCellAsType(cell: TableCell, settings: InputSettings): TableCell {
  const current = getCellTypeName(cell);
  if (current === 'TEXT' || current === 'CHECKBOX' || isFormulaCell(cell)) return cell;

  const text = getRawTextFromCellContentString(cell.value);
  // Where only times belong, "9-12" and "8.10" are hours.
  const mayBeDay = current === 'DATE_TIME' && !(cell.type?.dateFormat === 'NONE' && /[-.]\d+\s*$/.test(text));
  const typed =
    stringShouldFormatAsType(text, settings) ??
    (mayBeDay ? stringShouldFormatAsType(addThisYear(text), settings) : undefined);
  if (!typed) return cell;

  const { newCellType, newCellValue, otherTypeOptions = {} } = typed;
  const kept = shouldUpdateCellType(current, newCellType) ? undefined : cell.type;
  const dateOptions = newCellType === 'DATE_TIME' && getDateTimeTypeOptions(text, otherTypeOptions, kept);
  const type = { ...(kept ?? getDefaultTypeObject(newCellType)), ...otherTypeOptions, ...dateOptions };
  return { ...cell, value: newCellValue, type };
}

export const isCheckboxText = (text: string) => /^(true|false)$/i.test(text);

/** A checkbox is ticked, not typed into. */
export const cellIsReadOnly = (cell: TableCell) => isCellTypeCheckbox(cell) && !isFormulaCell(cell);

/** The cell with a value that a user entered. */
export function createNewCellData(oldCell: TableCell, value: string | null, settings: InputSettings): TableCell {
  const text = getRawTextFromCellContentString(value);
  const formula = /^[=＝]/.test(text) ? toWesternKeys(text) : text;
  if (isFormula(formula)) return { ...oldCell, value: toStoredFormula(formula, settings.locale) };
  const cell = { ...oldCell, value: text.trim() ? value : null };
  if (!cellIsReadOnly(cell) || isCheckboxText(text)) return formatCellAsType(cell, settings);

  const { type: _checkbox, ...untyped } = cell;
  return formatCellAsType(untyped, settings);
}

/** The name and the options on which all the cells agree. A cell without an option has no say in it. */
export function getSharedFormattingValues(cells: TableCell[]): Partial<CellTypeObject> {
  const types = cells.map((cell): Record<string, unknown> => ({ ...cell.type, name: getCellTypeName(cell) }));
  const shared = uniq(types.flatMap(Object.keys)).flatMap((key) => {
    const values = uniq(types.map((type) => type[key]).filter((value) => value !== undefined));
    return values.length === 1 ? [[key, values[0]]] : [];
  });
  return Object.fromEntries(shared);
}
