import { checkFloors } from './lib/checkFloors.ts';
import { runTool } from './lib/runTool.ts';

const write = process.argv.includes('--write');

const breaches = checkFloors({ write });
if (breaches.length > 0) {
  console.error(breaches.join('\n'));
  process.exit(1);
}

runTool('biome', 'check', '--error-on-warnings', ...(write ? ['--write'] : []));
for (const area of ['src/common', 'src/server', 'src/client', 'src/shell', 'test']) runTool('tsc', '-p', area);
