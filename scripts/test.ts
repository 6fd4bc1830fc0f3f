import { ensureBrowser } from './lib/ensureBrowser.ts';
import { runBeside, runTool } from './lib/runTool.ts';

const FAILURE_REPORTER = './test/support/failureReporter.ts';

console.log('Checking types and style, running the unit tests and building the page…');
const results = await Promise.all([
  runBeside('npm', 'run', '--silent', 'check'),
  runBeside('vitest', 'run', `--reporter=${FAILURE_REPORTER}`, '--reporter=minimal'),
  runBeside('vite', 'build', '--logLevel', 'warn'),
  ensureBrowser(),
]);
if (results.includes(false)) {
  // An exit at once could cut off what has just been printed.
  process.exitCode = 1;
} else {
  // What is given after "npm test --" is for the journeys.
  runTool('playwright', 'test', '--retries=1', `--reporter=${FAILURE_REPORTER},dot`, ...process.argv.slice(2));
}
