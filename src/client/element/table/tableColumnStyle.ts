// All sizes are in grid units.
import { sum } from 'es-toolkit';
import type { CSSProperties } from 'react';
import type { CellDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { TABLE_MIN_COLUMN_WIDTH } from '#common/table/tableConstants.ts';

const CELL_PADDING = 2.2;
/** The width of the space after a word, which a cell keeps. */
const SPACE_WIDTH = 0.5;
/** A date with its weekday or time may well take two lines. */
const LONGEST_LINE = 14;

/** What the columns need so that no word or number breaks in the middle, and then also no date. */
type Needs = { words: number[]; dates: number[] };

// The widths are estimates: near enough, and much quicker than to measure.
const getWordWidth = (word: string) => 0.75 * word.length;
const getNumberWidth = (text: string) => 0.9 * text.length - 0.4 * (text.match(/[.,:/ ]/g)?.length ?? 0);

function getCellNeeds({ text, format }: CellDisplay, width: number) {
  const longest = text.split(/[ \n]/).reduce((found, word) => (word.length > found.length ? word : found));
  // A long word is no reason to take room from the other columns.
  const word = format
    ? CELL_PADDING + getNumberWidth(longest)
    : Math.min(CELL_PADDING + SPACE_WIDTH + getWordWidth(longest), width);
  const date = format ? CELL_PADDING + Math.min(getNumberWidth(text), LONGEST_LINE) : 0;
  return { word, date: Math.max(word, date) };
}

/** The needs are kept by the cells of a row, which an edit elsewhere leaves as they are. */
const rowNeeds = new WeakMap<CellDisplay[], { widths: number[]; needs: Needs }>();

function getRowNeeds(cells: CellDisplay[], widths: number[]) {
  const known = rowNeeds.get(cells);
  if (known?.widths === widths) return known.needs;
  const each = cells.map((cell, col) => getCellNeeds(cell, widths[col]));
  const needs = { words: each.map(({ word }) => word), dates: each.map(({ date }) => date) };
  rowNeeds.set(cells, { widths, needs });
  return needs;
}

/** The most that any row needs in each column. */
function getMost(rows: number[][], columnCount: number) {
  const most = Array<number>(columnCount).fill(TABLE_MIN_COLUMN_WIDTH);
  for (const row of rows) {
    for (let col = 0; col < columnCount; col++) most[col] = Math.max(most[col], row[col]);
  }
  return most;
}

function getTableNeeds(rows: CellDisplay[][], widths: number[]): Needs {
  const needs = rows.map((cells) => getRowNeeds(cells, widths));
  const getMostOf = (key: keyof Needs) =>
    getMost(
      needs.map((row) => row[key]),
      widths.length,
    );
  return { words: getMostOf('words'), dates: getMostOf('dates') };
}

/** Widths with which no number or date breaks. */
export const makeRoomForNumbers = (rows: CellDisplay[][], widths: number[]) =>
  getTableNeeds(rows, widths).dates.map((needed, col) => Math.max(widths[col], Math.ceil(needed)));

/** Turns from 0 to what the column needs as soon as the table has room for what all of them need. */
const getClaim = (needed: number[], col: number, otherwise: string) =>
  `clamp(${otherwise}, (100% - ${sum(needed) - 0.1}rem) * 9999, ${needed[col]}rem)`;

/** A table fills its list, but scrolls where that would take more than 10 grid units from it or break its numbers. */
const getWidthInList = (natural: number, least: number) =>
  `max(${least}rem, clamp(100%, (${natural - 10}rem - 100%) * 9999, ${natural}rem))`;

/**
 * Columns share the width as they were set, but one gives what it can spare to a number beside it. On a canvas the
 * table has all that was set, and as long as that is enough an edit changes nothing here.
 */
export function getColumnStyle(rows: CellDisplay[][], widths: number[], inList: boolean): CSSProperties {
  const { words, dates } = getTableNeeds(rows, widths);
  const isEnough = !inList && dates.every((needed, col) => needed <= widths[col]);
  const tracks = widths.map((width, col) => {
    const claim = isEnough ? 0 : getClaim(dates, col, getClaim(words, col, '0rem'));
    return `minmax(${claim}, ${Number(width)}fr)`;
  });
  return { gridTemplateColumns: tracks.join(' '), width: inList ? getWidthInList(sum(widths), sum(dates)) : undefined };
}
