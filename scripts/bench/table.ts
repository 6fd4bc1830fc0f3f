/*
 * Turns the figures of all runs into a Markdown table with a verdict for each row. Each row of a
 * bench is first reduced to one value and compared with its line; rows with the same label are
 * then joined into one, their values parted by slashes in the order of the results.
 */
import { groupBy, median } from 'es-toolkit';
import type { Bench, Row } from './bench.ts';
import type { Figures } from './run.ts';

export type Result = { bench: Bench; runs: Figures[] };

const DECIMALS = { s: 2, ms: 1, MB: 0, kB: 0, fps: 0, '×': 1 };

const format = ({ unit }: Row, figure: number) => figure.toFixed(DECIMALS[unit]);

function readRow(row: Row, allFigures: (number | undefined)[]) {
  // An undefined figure means that a run had nothing to measure and is passed over, while a single
  // NaN marks the whole row as failed.
  const figures = allFigures.filter((figure) => figure !== undefined);
  if (figures.length === 0) return { now: 'absent', verdict: '-' };
  if (figures.some(Number.isNaN)) return { now: 'failed', verdict: 'FAILED' };

  const now = median(figures);
  if (row.line === undefined) return { now: format(row, now), verdict: '-' };
  // Compares the unrounded median, so 4.04 ms is printed as 4.0 and still misses a line of 4.
  // Meeting the line exactly is enough.
  const isMet = row.isMinimum ? now >= row.line : now <= row.line;
  return { now: format(row, now), verdict: isMet ? 'met' : 'MISSED' };
}

/** A Markdown table. The first row is its head. */
export function formatCells([head = [], ...body]: string[][]) {
  const widths = head.map((_, column) => Math.max(...[head, ...body].map((cells) => cells[column]?.length ?? 0)));
  const rule = widths.map((width) => '-'.repeat(width));

  return [head, rule, ...body]
    .map((cells) => `| ${cells.map((cell, column) => cell.padEnd(widths[column] ?? 0)).join(' | ')} |`)
    .join('\n');
}

/** Benches that differ in the size of the board share its lines. */
export function formatTable(results: Result[]) {
  const read = results.flatMap(({ bench, runs }) =>
    Object.entries(bench.rows).map(([name, row]) => ({
      row,
      ...readRow(
        row,
        runs.map((figures) => figures[name]),
      ),
    })),
  );
  // The label is the key: benches must word it alike to share a row, and a label that names the
  // size gets its own.
  const body = Object.entries(groupBy(read, ({ row }) => row.label)).map(([label, cells]) => {
    const unit = cells[0]?.row.unit;
    return [
      label,
      `${cells.map(({ now }) => now).join(' / ')} ${unit}`,
      `${cells.map(({ row }) => row.line ?? '-').join(' / ')} ${unit}`,
      cells.map(({ verdict }) => verdict).join(' / '),
    ];
  });

  const head = ['1,000 / 5,000 notes', 'now', 'line', 'verdict'];
  return formatCells([head, ...body]);
}
