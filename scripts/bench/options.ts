import { parseArgs } from 'node:util';
import { ROWS } from './rows.ts';

const ROW_NAMES = ROWS.map(({ name }) => name);
const SMALLEST_SIZE = 100;

const USAGE = `Usage: npm run bench -- [--sizes 100,1000,5000] [--rows ${ROW_NAMES}] [--runs 5]
A size is a number of notes, from ${SMALLEST_SIZE} on.`;

export function readOptions(args: string[]) {
  const { values } = parseArgs({
    args,
    options: {
      sizes: { type: 'string', default: '100,1000,5000' },
      rows: { type: 'string', default: ROW_NAMES.join() },
      runs: { type: 'string', default: '5' },
      help: { type: 'boolean' },
    },
  });
  const sizes = values.sizes.split(',').map(Number);
  const names = values.rows.split(',');
  const runs = Number(values.runs);

  const isValid = sizes.every((size) => size >= SMALLEST_SIZE) && names.every((name) => ROW_NAMES.includes(name));
  if (values.help || !isValid || !(runs >= 1)) {
    console.error(USAGE);
    process.exit(values.help ? 0 : 1);
  }
  return { sizes, runs, rows: ROWS.filter(({ name }) => names.includes(name)) };
}
