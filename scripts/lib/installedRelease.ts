import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import { isNewerVersion } from '#common/utils/versionNumbers.ts';
import type { Settings } from '#server/settings.ts';
import { getReleaseFolders, type InstalledRelease } from '#shell/host/updater/releaseFolders.ts';
import { getShellHome } from './startShell.ts';
import { readUpdateKey } from './updateKey.ts';

const THIS_VERSION = '--this-version';

/** Resolves to the command's exit status. A signal is passed on, and ends this process once the command has ended. */
async function runCommand({ folder }: InstalledRelease, { dataDir }: Settings, args: string[]) {
  // The release builds its page in its own folder.
  const env = { ...process.env, QUORVINE_DATA_DIR: dataDir, QUORVINE_PAGE_DIR: undefined };
  const child = spawn(process.execPath, [join(folder, 'scripts/run.js'), ...args], { env, stdio: 'inherit' });
  let wasInterrupted = false;

  function passOn(signal: NodeJS.Signals) {
    wasInterrupted = true;
    child.kill(signal);
  }
  process.on('SIGINT', passOn).on('SIGTERM', passOn);
  const status: number = (await once(child, 'exit'))[0] ?? 1;
  process.off('SIGINT', passOn).off('SIGTERM', passOn);
  return wasInterrupted ? process.exit(status) : status;
}

/**
 * Runs the newest installed update in place of this version, and then never returns. One that cannot get its packages
 * or build its page is passed over, before it has touched the user's data.
 */
export async function handOverToInstalledRelease(settings: Settings, args: string[]) {
  if (args.includes(THIS_VERSION) || !readUpdateKey(process.env)) return;
  const installed = getReleaseFolders(getShellHome(settings.dataDir)).listInstalled();
  const newer = installed.filter(({ version }) => isNewerVersion(version, APP_VERSION));

  for (const [index, release] of newer.entries()) {
    console.log(`Starting the update to ${release.version} (${THIS_VERSION} starts ${APP_VERSION} instead).`);
    if ((await runCommand(release, settings, ['build'])) === 0) {
      for (const { folder } of newer.slice(index + 1)) await rm(folder, { recursive: true, force: true });
      process.exit(await runCommand(release, settings, ['start', ...args, THIS_VERSION]));
    }
    console.error(`Quorvine ${release.version} could not be set up. The next start tries again.`);
  }
}
