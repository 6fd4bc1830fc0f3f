// Plays new rounds of the drills that need no browser, in several processes, and names those that fail as soon as it knows.
//   npm run drill -- --rounds 1000
//   npm run drill -- makingWay undoPairs --processes 4
import { execFile } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { parseArgs, promisify, stripVTControlCharacters } from 'node:util';
import { range } from 'es-toolkit';

/** A round's seed sets its clock, too: with larger ones than this it would be played in a far future. */
const MAX_SEED = 5_000_000;
/** A process says only at its end which of its rounds have failed, and takes as long to start as a few of them. */
const MAX_PART_LENGTH = 25;

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { rounds: { type: 'string', default: '200' }, processes: { type: 'string' }, help: { type: 'boolean' } },
});
const roundCount = Number(values.rounds);
const processCount = Number(values.processes ?? Math.ceil(availableParallelism() / 2));
const partLength = Math.min(MAX_PART_LENGTH, Math.ceil(roundCount / processCount));
const names = positionals.length > 0 ? positionals : ['makingWay', 'manyBoards'];
const firstSeed = Math.ceil(Math.random() * MAX_SEED);

type Settings = Record<string, string | number>;
type Drill = { extent: string; parts: () => Settings[]; faults: RegExp };

const rounds: Drill = {
  extent: `${roundCount} rounds from seed ${firstSeed} on`,
  parts: () =>
    range(0, roundCount, partLength).map((start) => ({
      QUORVINE_DRILL_SEED: firstSeed + start,
      QUORVINE_DRILL_ROUNDS: Math.min(partLength, roundCount - start),
    })),
  faults: /\bseed \d+/g,
};

/** These are no rounds: each time, every case is played once. */
const table: Drill = {
  extent: 'all cases',
  parts: () => range(processCount).map((part) => ({ QUORVINE_UNDO_PAIRS: `${part + 1}/${processCount}` })),
  faults: /\b(not done|not undone|refused|lost|differs|shown|changed): [^'"]+/g,
};

const DRILLS: Record<string, Drill> = {
  makingWay: rounds,
  manyBoards: rounds,
  outsiders: rounds,
  undoPairs: table,
  undoSurroundings: table,
};

if (values.help || !names.every((name) => Object.hasOwn(DRILLS, name)) || !(roundCount >= 1 && processCount >= 1)) {
  console.error(`Usage: npm run drill -- [${Object.keys(DRILLS).join('] [')}] [--rounds 1000] [--processes 4]`);
  process.exit(1);
}

/** Answers what has failed, or all that was said when the drill itself came to an end. */
async function play(name: string, settings: Settings): Promise<string[]> {
  const env = { ...process.env, ...settings } as NodeJS.ProcessEnv;
  const options = { env, maxBuffer: Number.POSITIVE_INFINITY, shell: process.platform === 'win32' };
  try {
    await promisify(execFile)('vitest', ['run', name], options);
    return [];
  } catch (error) {
    const { stdout, stderr } = error as { stdout: string; stderr: string };
    const output = stripVTControlCharacters(stdout + stderr);
    return output.match(DRILLS[name].faults) ?? [output];
  }
}

for (const name of names) {
  const { extent, parts } = DRILLS[name];
  console.log(`${name}: ${extent}, in ${processCount} processes…`);
  const waiting = parts();
  const faults = new Set<string>();
  async function playParts() {
    for (let part = waiting.shift(); part; part = waiting.shift()) {
      for (const fault of await play(name, part)) {
        if (!faults.has(fault)) console.log(`  FAILED: ${fault}`);
        faults.add(fault);
      }
    }
  }
  await Promise.all(range(processCount).map(playParts));
  console.log(faults.size > 0 ? `${faults.size} failed.` : 'Passed.');
  if (faults.size > 0) process.exitCode = 1;
}
