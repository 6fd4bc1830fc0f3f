import type { CellCoords, CellSelectionRange } from '../tableTypes.ts';

const LETTER_COUNT = 26;
const CODE_OF_A = 65;

export function getColName(index: number): string {
  const letter = String.fromCharCode(CODE_OF_A + (index % LETTER_COUNT));
  return index < LETTER_COUNT ? letter : getColName(Math.floor(index / LETTER_COUNT) - 1) + letter;
}

export const parseCellColName = (letters: string) =>
  [...letters.toUpperCase()].reduce((sum, letter) => sum * LETTER_COUNT + letter.charCodeAt(0) - CODE_OF_A + 1, 0) - 1;

export const getCellCoordsName = ({ row, col }: CellCoords) => `${getColName(col)}${row + 1}`;

export function getCellRangeName([startRow, startCol, endRow, endCol]: CellSelectionRange) {
  const start = getCellCoordsName({ row: startRow, col: startCol });
  const end = getCellCoordsName({ row: endRow, col: endCol });
  return start === end ? start : `${start}:${end}`;
}

/** A fixed index, written with "$", stays as it is when its formula is filled into other cells. */
export type ReferenceIndex = { index: number; isFixed: boolean };
/** The corners of a range of whole columns ("B:C") have no row. */
type ReferenceCorner = { col: ReferenceIndex; row?: ReferenceIndex };
/** One corner for a cell, two for a range, in the order written. */
export type Reference = ReferenceCorner[];

function parseCorner(text: string): ReferenceCorner {
  const [, colSign, letters = '', rowSign, digits] = /^(\$?)([a-z]+)(\$?)(\d*)$/i.exec(text) ?? [];
  const col = { index: parseCellColName(letters), isFixed: !!colSign };
  return digits ? { col, row: { index: Number(digits) - 1, isFixed: !!rowSign } } : { col };
}

export const parseReference = (text: string): Reference => text.split(':').map((corner) => parseCorner(corner.trim()));

function writeCorner({ col, row }: ReferenceCorner) {
  const sign = ({ isFixed }: ReferenceIndex) => (isFixed ? '$' : '');
  return `${sign(col)}${getColName(col.index)}${row ? `${sign(row)}${row.index + 1}` : ''}`;
}

export const writeReference = (reference: Reference) => reference.map(writeCorner).join(':');

export const getReferenceRange = ([start, end = start]: Reference): CellSelectionRange => [
  start.row?.index ?? 0,
  start.col.index,
  end.row?.index ?? Number.POSITIVE_INFINITY,
  end.col.index,
];
