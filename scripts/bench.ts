// Measures boards of several sizes in a real browser and prints the medians. It is no test and fails nothing.
//   npm run bench -- --sizes 1000,5000 --rows open,scroll --runs 3
//   npm run bench -- --people 100
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { startTestService } from '#server/testing/testService.ts';
import { formatCrowd } from './bench/crowd.ts';
import { readOptions } from './bench/options.ts';
import { measureRun, type Sample } from './bench/run.ts';
import { formatTable } from './bench/table.ts';
import { ensureBrowser } from './lib/ensureBrowser.ts';

const { sizes, rows, runs, people } = readOptions(process.argv.slice(2));
if (people) {
  console.log(await formatCrowd(people));
  process.exit();
}

await ensureBrowser();

const pageDir = await mkdtemp(join(tmpdir(), 'quorvine-bench-'));
await build({ logLevel: 'error', build: { outDir: pageDir } });
const service = await startTestService({ pageDir });

try {
  const samples: Sample[] = [];
  // Size after size within each run, so that a busy spell of the machine does not fall on one size alone.
  for (let run = 1; run <= runs; run++) {
    console.error(`Run ${run} of ${runs}`);
    for (const size of sizes) samples.push(...(await measureRun(service, size, rows)));
  }
  console.log(formatTable({ sizes, rows, runs, samples }));
} finally {
  await service.close();
  await rm(pageDir, { recursive: true, force: true });
}
