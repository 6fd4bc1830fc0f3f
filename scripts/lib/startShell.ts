import { fork } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createClientConfig } from '#common/config/clientConfig.ts';
import type { Settings } from '#server/settings.ts';
import { activateRunningShell } from '../../src/shell/host/instance.ts';
import { openSettingsFile } from '../../src/shell/host/settingsFile.ts';
import { readUpdateKey } from './updateKey.ts';

const SHELL_ENTRY = join(import.meta.dirname, '../../src/shell/entry.ts');

export const getShellHome = (dataDir: string) => join(dataDir, 'desktop');

/** Answers whether this user's window is open already, and has come to the front. */
export const showOpenWindow = ({ dataDir }: Settings) =>
  activateRunningShell(openSettingsFile(join(getShellHome(dataDir), 'settings'), console.error));

/** Starts the desktop shell for the service at `origin`. It writes its own failures to the terminal. */
export function startShell(
  origin: string,
  { dataDir, pageDir, filesPort, url, filesUrl, mail }: Settings,
  env = process.env,
) {
  const homeDir = getShellHome(dataDir);
  const filesOrigin = Object.assign(new URL(origin), { port: filesPort }).origin;
  mkdirSync(homeDir, { recursive: true, mode: 0o700 });
  writeFileSync(
    join(homeDir, 'electron.config'),
    JSON.stringify(
      createClientConfig({
        appOrigin: origin,
        filesOrigin,
        url,
        filesUrl,
        hasMailServer: mail !== undefined,
        updateKey: readUpdateKey(env),
      }),
    ),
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

  /** Ends the shell in good order, with the last typing saved. */
  function quit() {
    if (child.connected) child.disconnect();
    return ended;
  }

  return { child, homeDir, hasOpenedWindow, ended, quit };
}

export type ShellProcess = ReturnType<typeof startShell>;
