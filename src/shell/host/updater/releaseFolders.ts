// Updates live in the shell's home folder. The folder that the application was started from is never written to.
//   updates/incoming            the download, while it is checked and unpacked
//   updates/ready               a whole release that waits for the quit
//   updates/releases/<version>  installed: the next start hands over to the newest
import { execFile } from 'node:child_process';
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { mkdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { compareVersions, isVersion } from '#common/utils/versionNumbers.ts';

const ARCHIVE = 'release.tar.gz';
const UNPACKED = 'unpacked';
const WHOLE = { recursive: true, force: true };

export type InstalledRelease = { version: string; folder: string };

async function unpack(incoming: string, version: string) {
  const folder = join(incoming, UNPACKED);
  await mkdir(folder);
  // The names are relative: some kinds of tar take the drive letter of a Windows path for a host.
  await promisify(execFile)('tar', ['-xzf', ARCHIVE, '-C', UNPACKED], { cwd: incoming });
  const manifest = JSON.parse(await readFile(join(folder, 'package.json'), 'utf8'));
  if (manifest.version !== version) throw new Error(`The update holds version ${manifest.version}, not ${version}.`);
  return folder;
}

export function getReleaseFolders(homeDir: string) {
  const incoming = join(homeDir, 'updates/incoming');
  const ready = join(homeDir, 'updates/ready');
  const releases = join(homeDir, 'updates/releases');

  /** After a failure nothing of this release is left, and one that was ready before still is. */
  async function stage(version: string, downloadTo: (archive: string) => Promise<void>) {
    await rm(incoming, WHOLE);
    await mkdir(incoming, { recursive: true, mode: 0o700 });
    try {
      await downloadTo(join(incoming, ARCHIVE));
      const unpacked = await unpack(incoming, version);
      // Both steps are synchronous, so that no quit can come between them.
      rmSync(ready, WHOLE);
      renameSync(unpacked, ready);
    } finally {
      await rm(incoming, WHOLE);
    }
  }

  /** A single rename installs a release, so that it is there whole or not at all. */
  function installStaged(version: string) {
    mkdirSync(releases, { recursive: true });
    rmSync(join(releases, version), WHOLE);
    renameSync(ready, join(releases, version));
  }

  /** The newest first. */
  const listInstalled = (): InstalledRelease[] =>
    (existsSync(releases) ? readdirSync(releases) : [])
      .filter(isVersion)
      .sort((first, second) => compareVersions(second, first))
      .map((version) => ({ version, folder: join(releases, version) }));

  return { stage, installStaged, listInstalled };
}
