import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';

const shell = process.platform === 'win32';

/** Runs a tool in the foreground; its failure ends the command. */
export function runTool(tool: string, ...args: string[]) {
  console.log(`\n> ${[tool, ...args].join(' ')}`);
  if (spawnSync(tool, args, { stdio: 'inherit', shell }).status !== 0) process.exit(1);
}

/** Runs a tool beside others. What it says is shown only when it fails, and in one piece. */
export async function runBeside(tool: string, ...args: string[]) {
  const startedAt = Date.now();
  const child = spawn(tool, args, { stdio: ['ignore', 'pipe', 'pipe'], shell });
  const output: Buffer[] = [];
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (chunk: Buffer) => output.push(chunk));
  const [status] = await once(child, 'close');

  const seconds = Math.round((Date.now() - startedAt) / 1000);
  const hasPassed = status === 0;
  console.log(`${hasPassed ? 'Passed' : '\nFAILED'} after ${seconds} s: ${[tool, ...args].join(' ')}`);
  if (!hasPassed) process.stdout.write(Buffer.concat(output));
  return hasPassed;
}
