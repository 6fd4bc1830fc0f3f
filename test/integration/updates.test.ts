import { execFile } from 'node:child_process';
import { readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { Release } from '#common/api/updateApi.ts';
import { getFeedFolder } from '#server/app/components/versions/serveUpdates.ts';
import { startTestService } from '#server/testing/testService.ts';
import { createUpdater } from '#shell/host/updater/createUpdater.ts';
import { getReleaseFolders } from '#shell/host/updater/releaseFolders.ts';
import { publishRelease } from '../../scripts/lib/publishRelease.ts';
import { getShellHome } from '../../scripts/lib/startShell.ts';
import { buildArchive, createReleaseKeys } from '../support/releases.ts';

const START_SCRIPT = join(import.meta.dirname, '../../scripts/start.ts');
const keys = createReleaseKeys();

async function setUp() {
  const service = await startTestService();
  onTestFinished(service.close);
  const { dataDir } = service.settings;
  const [feedDir, homeDir] = [getFeedFolder(dataDir), getShellHome(dataDir)];
  const quit = vi.fn();
  const updater = createUpdater({ homeDir, quit, warn: console.warn });
  const url = `${service.origin}/update`;
  updater.setFeed({ url, publicKey: keys.publicKey });

  const heard: string[] = [];
  for (const event of ['update-not-available', 'update-available', 'update-downloaded', 'error'] as const) {
    updater.on(event, () => heard.push(event));
  }

  return {
    url,
    dataDir,
    feedDir,
    homeDir,
    updater,
    quit,
    heard,
    publish: (version: string, archive = buildArchive(version), privateKey = keys.privateKey) =>
      publishRelease(feedDir, version, archive, privateKey),
    write: (file: string, content: string | Buffer) => writeFileSync(join(feedDir, file), content),
    fetchUpdate: () => updater.check().then(updater.download),
    getInstalled: () =>
      getReleaseFolders(homeDir)
        .listInstalled()
        .map(({ version }) => version),
  };
}

type Scene = Awaited<ReturnType<typeof setUp>>;

it('downloads a newer release with progress, and installs it only when asked', async () => {
  const { publish, updater, fetchUpdate, heard, getInstalled, quit } = await setUp();
  const onProgress = vi.fn();
  updater.on('download-progress', onProgress);
  publish('99.0.0');

  await Promise.all([fetchUpdate(), fetchUpdate()]);
  expect(heard).toEqual(['update-available', 'update-downloaded']);
  expect(onProgress).toHaveBeenLastCalledWith(expect.objectContaining({ percent: 100 }));
  expect(getInstalled()).toEqual([]);

  updater.quitAndInstall();
  expect(getInstalled()).toEqual(['99.0.0']);
  expect(quit).toHaveBeenCalledOnce();
});

it('finds nothing in an empty folder or in an older release', async () => {
  const { publish, updater, heard } = await setUp();
  await updater.check();
  publish('1.0.0');
  await updater.check();
  expect(heard).toEqual(['update-not-available', 'update-not-available']);
});

const withFeed = (fields: Partial<Release>) => (scene: Scene, release: Release) =>
  scene.write('latest.json', JSON.stringify({ ...release, ...fields }));

it.each<[string, (scene: Scene, release: Release) => unknown, RegExp]>([
  ['a missing feed', ({ updater, url }) => updater.setFeed({ url: `${url}/gone` }), /404/],
  ['a feed that is no JSON', ({ write }) => write('latest.json', '<html>'), /JSON/],
  ['a version that is a path', withFeed({ version: '99.0.0/../..' }), /no version/],
  ['a file outside the feed', withFeed({ file: '../quorvine.sqlite' }), /incompletely/],
  ['a missing file', ({ feedDir }, { file }) => rmSync(join(feedDir, file)), /404/],
  ['a download cut short', ({ write }, { file, size }) => write(file, Buffer.alloc(size - 1)), /size/],
  ['a download too long', ({ write }, { file, size }) => write(file, Buffer.alloc(size + 1)), /size/],
  ['other content', ({ write }, { file, size }) => write(file, Buffer.alloc(size)), /hash/],
  ['a hash that was not signed', withFeed({ sha512: 'AAAA' }), /signature/],
  ['a signed release under a higher number', withFeed({ version: '100.0.0' }), /signature/],
  ["somebody else's key", ({ publish }) => publish('99.0.0', undefined, createReleaseKeys().privateKey), /signature/],
  ['a build without a key', ({ updater, url }) => updater.setFeed({ url }), /no key/],
  ['an archive that does not unpack', ({ publish }) => publish('99.0.0', Buffer.from('nothing')), /tar/],
  ['an archive of another version', ({ publish }) => publish('99.0.0', buildArchive('98.0.0')), /holds version/],
])('reports %s, and installs nothing', async (_name, spoil, message) => {
  const scene = await setUp();
  spoil(scene, scene.publish('99.0.0'));

  await expect(scene.fetchUpdate()).rejects.toThrow(message);
  scene.updater.quitAndInstall();
  expect(scene.heard.at(-1)).toBe('error');
  expect(scene.getInstalled()).toEqual([]);
  expect(scene.quit).not.toHaveBeenCalled();
});

it('keeps a downloaded release when the next one is broken, and nothing of the broken one', async () => {
  const { publish, write, updater, fetchUpdate, getInstalled, homeDir } = await setUp();
  publish('99.0.0');
  await fetchUpdate();
  write(publish('99.1.0').file, 'broken');
  await expect(fetchUpdate()).rejects.toThrow();

  updater.install();
  expect(getInstalled()).toEqual(['99.0.0']);
  expect(readdirSync(join(homeDir, 'updates'))).toEqual(['releases']);
});

it('serves nothing from outside the folder of the feed', async () => {
  const { url } = await setUp();
  expect((await fetch(`${url}/..%2Fquorvine.sqlite`)).status).toBe(404);
});

it('starts the newest installed release that can be set up, but never from a build without a key', async () => {
  const { publish, updater, fetchUpdate, getInstalled, dataDir, url } = await setUp();
  for (const [version, script] of [['98.0.0'], ['99.0.0'], ['100.0.0', 'process.exit(1)']] as const) {
    publish(version, buildArchive(version, script));
    await fetchUpdate();
    updater.install();
  }
  const keyFile = join(dataDir, 'key.pub');
  writeFileSync(keyFile, keys.publicKey);
  const start = (env: NodeJS.ProcessEnv) =>
    promisify(execFile)(process.execPath, [START_SCRIPT, '--web'], {
      env: { ...process.env, QUORVINE_DATA_DIR: dataDir, ...env },
    });

  const { stdout, stderr } = await start({ QUORVINE_UPDATE_KEY: keyFile });
  expect(stderr).toContain('100.0.0 could not be set up');
  expect(stdout).toContain('99.0.0 build\n99.0.0 start');
  expect(getInstalled()).toEqual(['100.0.0', '99.0.0']);

  // This version's own code shows by what it says of a taken port. The page is newer than every source, so nothing is
  // built.
  writeFileSync(join(dataDir, 'index.html'), '');
  utimesSync(join(dataDir, 'index.html'), new Date(), new Date(Date.now() + 60_000));
  await expect(start({ QUORVINE_PORT: new URL(url).port, QUORVINE_PAGE_DIR: dataDir })).rejects.toThrow(
    /running already/,
  );
});
