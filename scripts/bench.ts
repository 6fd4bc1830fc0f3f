// Measures the program in a real browser and prints medians beside the lines to reach. It is no test and fails nothing.
// Each file under bench/rows exports one bench or several, and is found by itself.
//   npm run bench -- --only open,gestures --runs 3
//   npm run bench -- --people 100
import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, parse } from 'node:path';
import { build } from 'vite';
import { startTestService } from '#server/testing/testService.ts';
import type { Bench } from './bench/bench.ts';
import { formatCrowd } from './bench/crowd.ts';
import { readOptions } from './bench/options.ts';
import { runBench } from './bench/run.ts';
import { formatTable, type Result } from './bench/table.ts';
import { ensureBrowser } from './lib/ensureBrowser.ts';

const DEFAULT_RUNS = 3;

const files = await readdir(join(import.meta.dirname, 'bench/rows'));
const options = readOptions(process.argv.slice(2), files.map((file) => parse(file).name).sort());

if (options.people) {
  console.log(await formatCrowd(options.people));
  process.exit();
}

async function loadBenches(name: string): Promise<Bench[]> {
  const { default: benches }: { default: Bench | Bench[] } = await import(`./bench/rows/${name}.ts`);
  return [benches].flat();
}

if (!(await ensureBrowser())) process.exit(1);
const pageDir = await mkdtemp(join(tmpdir(), 'quorvine-bench-'));
await build({ logLevel: 'error', build: { outDir: pageDir } });
const service = await startTestService({ pageDir });

try {
  const results: Result[] = [];
  for (const name of options.chosenNames) {
    const group: Result[] = (await loadBenches(name)).map((bench) => ({ bench, runs: [] }));
    results.push(...group);
    const runs = Math.max(...group.map(({ bench }) => options.runs ?? bench.runs ?? DEFAULT_RUNS));
    // Each run takes all benches in turn, so that a busy spell of the machine does not fall on one alone.
    for (let run = 1; run <= runs; run++) {
      console.error(`${name}: run ${run} of ${runs}`);
      for (const { bench, runs: done } of group) done.push(await runBench(bench, service));
    }
  }
  console.log(formatTable(results));
} finally {
  await service.close();
  await rm(pageDir, { recursive: true, force: true });
}
