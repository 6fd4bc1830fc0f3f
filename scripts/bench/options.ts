import { parseArgs } from 'node:util';
import { ROWS } from './rows.ts';

const ROW_NAMES = ROWS.map(({ name }) => name);
const SMALLEST_SIZE = 100;

const USAGE = `Usage: npm run bench -- [--sizes 100,1000,5000] [--rows ${ROW_NAMES}] [--runs 5]
       npm run bench -- --people 100
A size is a number of notes, from ${SMALLEST_SIZE} on. With a number of people, these edit one board at once.`;

export function readOptions(args: string[]) {
  const { values } = parseArgs({
    args,
    options: {
      sizes: { type: 'string', default: '100,1000,5000' },
      rows: { type: 'string', default: ROW_NAMES.join() },
      runs: { type: 'string', default: '5' },
      people: { type: 'string' },
      help: { type: 'boolean' },
    },
  });
  const sizes = values.sizes.split(',').map(Number);
  const names = values.rows.split(',');
  const runs = Number(values.runs);
  const people = values.people === undefined ? undefined : Number(values.people);

  const isValid = sizes.every((size) => size >= SMALLEST_SIZE) && names.every((name) => ROW_NAMES.includes(name));
  if (values.help || !isValid || !(runs >= 1) || (people !== undefined && !(people >= 2))) {
    console.error(USAGE);
    process.exit(values.help ? 0 : 1);
  }
  return { sizes, runs, people, rows: ROWS.filter(({ name }) => names.includes(name)) };
}
