import { median } from 'es-toolkit';
import type { Row } from './rows.ts';
import type { Sample } from './run.ts';

type Results = { sizes: number[]; rows: readonly Row[]; runs: number; samples: Sample[] };

const DECIMALS = { s: 2, ms: 1, MB: 0, kB: 0 };

function formatCell(row: Row, size: number, allSamples: Sample[]) {
  const samples = allSamples.filter((sample) => sample.row === row && sample.size === size);
  if (samples.some(({ hasFailed }) => hasFailed)) return 'failed';
  const values = samples.flatMap(({ value }) => value ?? []);
  if (values.length === 0) return 'absent';

  const value = median(values);
  const figure = `${value.toFixed(DECIMALS[row.unit])} ${row.unit}`;
  const line = row.lines[size];
  return line === undefined ? figure : `${figure} (${value < line ? 'below' : 'OVER'} ${line})`;
}

/** A Markdown table. The first row is its head. */
export function formatCells([head = [], ...body]: string[][]) {
  const widths = head.map((_, column) => Math.max(...[head, ...body].map((cells) => cells[column]?.length ?? 0)));
  const rule = widths.map((width) => '-'.repeat(width));

  return [head, rule, ...body]
    .map((cells) => `| ${cells.map((cell, column) => cell.padEnd(widths[column] ?? 0)).join(' | ')} |`)
    .join('\n');
}

export function formatTable({ sizes, rows, runs, samples }: Results) {
  const head = [`median of ${runs}`, ...sizes.map((size) => `${size.toLocaleString('en')} notes`)];
  const body = rows.map((row) => [row.label, ...sizes.map((size) => formatCell(row, size, samples))]);
  return formatCells([head, ...body]);
}
