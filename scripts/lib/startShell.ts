import { fork } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createClientConfig } from '#common/config/clientConfig.ts';
import type { Settings } from '#server/settings.ts';

const SHELL_ENTRY = join(import.meta.dirname, '../../src/shell/entry.ts');

/** Starts the desktop shell for the service at `origin`. It writes its own failures to the terminal. */
export function startShell(origin: string, { dataDir, pageDir, filesPort }: Settings, env = process.env) {
  const homeDir = join(dataDir, 'desktop');
  const filesOrigin = Object.assign(new URL(origin), { port: filesPort }).origin;
  mkdirSync(homeDir, { recursive: true, mode: 0o700 });
  writeFileSync(
    join(homeDir, 'electron.config'),
    JSON.stringify(createClientConfig({ appOrigin: origin, filesOrigin })),
  );

  const child = fork(SHELL_ENTRY, [homeDir, pageDir], {
    env,
    execArgv: [],
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  });
  const ended = new Promise<number>((resolve) => child.once('exit', (status) => resolve(status ?? 1)));
  const hasOpenedWindow = new Promise<boolean>((resolve) => {
    child.once('message', () => resolve(true));
    void ended.then(() => resolve(false));
  });

  /** In good order, with the last typing saved. */
  function quit() {
    if (child.connected) child.disconnect();
    return ended;
  }

  return { child, homeDir, hasOpenedWindow, ended, quit };
}

export type ShellProcess = ReturnType<typeof startShell>;
