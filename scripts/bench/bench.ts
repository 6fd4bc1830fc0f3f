import type { Browser } from '@playwright/test';
import type { TestService } from '#server/testing/testService.ts';

export type Row = {
  /** Rows of several benches with one label share a line of the table. */
  label: string;
  unit: 's' | 'ms' | 'MB' | 'kB' | 'fps' | '×';
  /** The figure to reach, on a machine of 8 cores without a graphics card. */
  line?: number;
  /** For figures of which more is better. */
  isMinimum?: boolean;
};

type BenchContext = {
  service: TestService;
  /** Fresh in each run, and closed after it. */
  browser: Browser;
};

export type Bench<Name extends string = string> = {
  rows: Record<Name, Row>;
  runs?: number;
  /** One run. Answers a figure for each row, and nothing for one that cannot be measured on this machine. */
  measure: (context: BenchContext) => Promise<Partial<Record<Name, number>>>;
};

export const defineBench = <Name extends string>(bench: Bench<Name>) => bench;
