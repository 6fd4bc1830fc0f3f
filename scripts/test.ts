import { ensureBrowser } from './lib/ensureBrowser.ts';
import { runTool } from './lib/runTool.ts';

for (const area of ['src/common', 'src/server', 'src/client', 'src/shell', 'test']) runTool('tsc', '-p', area);
runTool('biome', 'check', '--error-on-warnings');
runTool('vitest', 'run');
runTool('vite', 'build', '--logLevel', 'warn');
await ensureBrowser();
runTool('playwright', 'test');
