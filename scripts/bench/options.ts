/*
 * Turns the command line into the names to run and two optional counts, or prints the usage and
 * ends the process, so callers only receive values that passed the checks.
 */
import { parseArgs } from 'node:util';

/** `names` are those of the files under `rows`. */
export function readOptions(args: string[], names: string[]) {
  const { values } = parseArgs({
    args,
    options: {
      only: { type: 'string' },
      runs: { type: 'string' },
      people: { type: 'string' },
      help: { type: 'boolean' },
    },
  });
  const chosenNames = values.only?.split(',') ?? names;
  const runs = values.runs === undefined ? undefined : Number(values.runs);

  const people = values.people === undefined ? undefined : Number(values.people);

  // Text such as `abc` becomes NaN, for which `>=` is false, so it is refused just like a count
  // that is too low.
  const areCountsValid = (runs === undefined || runs >= 1) && (people === undefined || people >= 2);
  const isValid = chosenNames.every((name) => names.includes(name)) && areCountsValid;
  if (values.help || !isValid) {
    console.error(`Usage: npm run bench -- [--only ${names}] [--runs 5]
       npm run bench -- --people 100
With a number of people, these edit one board at once.`);
    process.exit(values.help ? 0 : 1);
  }
  return { chosenNames, runs, people };
}
