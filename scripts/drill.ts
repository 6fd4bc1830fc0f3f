// Plays new rounds of the drills that need no browser, in several processes, and names those that fail.
//   npm run drill -- --rounds 1000
//   npm run drill -- makingWay undoPairs --processes 4
import { execFile } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { parseArgs, promisify, stripVTControlCharacters } from 'node:util';
import { range, uniq } from 'es-toolkit';

/** A round's seed sets its clock, too: with larger ones than this it would be played in a far future. */
const MAX_SEED = 5_000_000;

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { rounds: { type: 'string', default: '200' }, processes: { type: 'string' } },
});
const processCount = Number(values.processes ?? Math.ceil(availableParallelism() / 2));
const partLength = Math.ceil(Number(values.rounds) / processCount);
const firstSeed = Math.ceil(Math.random() * MAX_SEED);

type Drill = { getSettings: (part: number) => Record<string, string | number>; faults: RegExp };

const rounds: Drill = {
  getSettings: (part) => ({
    QUORVINE_DRILL_SEED: firstSeed + part * partLength,
    QUORVINE_DRILL_ROUNDS: partLength,
  }),
  faults: /\bseed \d+/g,
};

const DRILLS: Record<string, Drill> = {
  makingWay: rounds,
  manyBoards: rounds,
  // These are no rounds: each time, every pair is played once.
  undoPairs: {
    getSettings: (part) => ({ QUORVINE_UNDO_PAIRS: `${part + 1}/${processCount}` }),
    faults: /\b(not undone|lost|differs): [^'"]+/g,
  },
};

const names = positionals.length > 0 ? positionals : ['makingWay', 'manyBoards'];
if (!names.every((name) => name in DRILLS) || !(partLength >= 1 && processCount >= 1)) {
  console.error(`Usage: npm run drill -- [${Object.keys(DRILLS).join('] [')}] [--rounds 1000] [--processes 4]`);
  process.exit(1);
}

/** Answers what has failed, or all that was said when the drill itself came to an end. */
async function play(name: string, part: number): Promise<string[]> {
  const { getSettings, faults } = DRILLS[name];
  const env = { ...process.env, ...getSettings(part) } as NodeJS.ProcessEnv;
  const options = { env, maxBuffer: Number.POSITIVE_INFINITY, shell: process.platform === 'win32' };
  try {
    // Several processes that load their windows at once take long over it.
    await promisify(execFile)('vitest', ['run', name, '--hookTimeout', '600000'], options);
    return [];
  } catch (error) {
    const { stdout, stderr } = error as { stdout: string; stderr: string };
    const output = stripVTControlCharacters(stdout + stderr);
    return output.match(faults) ?? [output];
  }
}

for (const name of names) {
  const count = name === 'undoPairs' ? 'all pairs' : `${partLength * processCount} rounds from seed ${firstSeed} on`;
  console.log(`${name}: ${count}, in ${processCount} processes…`);
  const faults = uniq((await Promise.all(range(processCount).map((part) => play(name, part)))).flat());
  console.log(faults.length > 0 ? `FAILED:\n  ${faults.join('\n  ')}` : 'Passed.');
  if (faults.length > 0) process.exitCode = 1;
}
