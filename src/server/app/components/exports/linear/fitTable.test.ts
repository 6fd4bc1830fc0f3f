import { sum } from 'es-toolkit';
import { expect, it } from 'vitest';
import { fitTable } from './fitTable.ts';

const toTable = (...columns: [width: number, text: string][]) => ({
  type: 'table' as const,
  widths: columns.map(([width]) => width),
  rows: [columns.map(([, text]) => ({ text, runs: [] }))],
});

it('gives a column room for its numbers, in a smaller type where there is none, and else keeps the proportions', () => {
  expect(fitTable(toTable([10, 'Oak'], [30, 'old']), 400, 9)).toEqual({ typeSize: 9, widths: [100, 300] });

  const price = '$12,345.00';
  const tight = fitTable(toTable([2, price], [38, 'The long way round']), 400, 9);
  expect(tight.typeSize).toBe(9);
  expect(tight.widths[0]).toBeGreaterThan(price.length * 0.55 * 9);
  expect(sum(tight.widths)).toBeCloseTo(400);

  const euros = '12\u202f345,00\u00a0€';
  const wide = fitTable(toTable(...Array.from({ length: 12 }, (): [number, string] => [10, euros])), 400, 9);
  expect(wide.typeSize).toBeLessThan(9);
  expect(wide.widths[0]).toBeGreaterThan(euros.length * 0.55 * wide.typeSize);
  expect(sum(wide.widths)).toBeCloseTo(400);
});
