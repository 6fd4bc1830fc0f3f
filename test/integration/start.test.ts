import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, readFile, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { findFreePort } from '../support/serviceProcess.ts';

const START_SCRIPT = join(import.meta.dirname, '../../scripts/start.ts');
const NO_BROWSER = { DISPLAY: ':0', QUORVINE_BROWSER: 'no-such-browser' };

/** The settings of a service of its own, whose page is newer than every source, so that nothing is built. */
async function prepare() {
  const folder = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await writeFile(join(folder, 'index.html'), 'The page');
  await utimes(join(folder, 'index.html'), new Date(), new Date(Date.now() + 60_000));

  const port = await findFreePort();
  const env = {
    ...process.env,
    ...NO_BROWSER,
    QUORVINE_PORT: String(port),
    QUORVINE_FILES_PORT: String(await findFreePort()),
    QUORVINE_DATA_DIR: folder,
    QUORVINE_PAGE_DIR: folder,
  };
  return { env, origin: `http://127.0.0.1:${port}` };
}

it.each([
  ['says that there is no browser', [], /needs Chromium[\s\S]*No window was opened/],
  ['looks for none with --web', ['--web'], /^Quorvine is ready/],
])('the start command %s, serves the page and ends on Ctrl+C', async (_name, args, expected) => {
  const { env, origin } = await prepare();
  const child = spawn(process.execPath, [START_SCRIPT, ...args], { env });
  onTestFinished(() => void child.kill());
  let output = '';
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));

  await vi.waitFor(() => expect(output).toContain(`Quorvine is ready at ${origin}`), 60_000);
  expect(output).toMatch(expected);
  expect(await (await fetch(origin)).text()).toBe('The page');
  // What is no terminal is a log.
  const [, outboxUrl = '', keyFile = ''] = await vi.waitUntil(() =>
    output.match(/(http\S+outbox) with the key in (\S+)/),
  );
  const key = (await readFile(keyFile, 'utf8')).trim();
  expect(output).not.toContain(key);
  expect((await fetch(`${outboxUrl}?key=${key}`, { redirect: 'manual' })).status).toBe(303);

  child.kill('SIGINT');
  expect((await once(child, 'exit'))[0]).toBe(0);
});

// Windows ends no other processes with npm.
it.skipIf(process.platform === 'win32')('the service ends with the npm that has started it', async () => {
  const { env, origin } = await prepare();
  const npm = spawn('npm', ['start', '--', '--web'], { env, stdio: 'ignore' });
  const isUp = () =>
    fetch(origin).then(
      () => true,
      () => false,
    );
  await vi.waitFor(async () => expect(await isUp()).toBe(true), 40_000);
  npm.kill();
  await vi.waitFor(async () => expect(await isUp()).toBe(false), 20_000);
});
