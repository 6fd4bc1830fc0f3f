import { spawnSync } from 'node:child_process';

export const tryTool = (tool: string, ...args: string[]) =>
  spawnSync(tool, args, { stdio: 'inherit', shell: process.platform === 'win32' }).status === 0;

/** Runs a tool in the foreground; its failure ends the command. */
export function runTool(tool: string, ...args: string[]) {
  console.log(`\n> ${[tool, ...args].join(' ')}`);
  if (!tryTool(tool, ...args)) process.exit(1);
}
