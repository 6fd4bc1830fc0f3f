import './check.ts';
import { ensureBrowser } from './lib/ensureBrowser.ts';
import { runTool } from './lib/runTool.ts';

runTool('vitest', 'run');
runTool('vite', 'build', '--logLevel', 'warn');
await ensureBrowser();
runTool('playwright', 'test');
