import { checkFloors } from './lib/checkFloors.ts';
import { checkImports } from './lib/checkImports.ts';
import { runTool } from './lib/runTool.ts';

const write = process.argv.includes('--write');

const breaches = [...checkImports({ write }), ...checkFloors({ write })];
if (breaches.length > 0) {
  console.error(breaches.join('\n'));
  // An exit at once could cut off what has just been printed.
  process.exitCode = 1;
} else {
  runTool('biome', 'check', '--error-on-warnings', ...(write ? ['--write'] : []));
  for (const area of ['src/common', 'src/server', 'src/client', 'src/shell', 'test']) runTool('tsc', '-p', area);
}
