import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { noteOutboxKey } from '#server/testing/apiClient.ts';

const SERVICE_MAIN = join(import.meta.dirname, '../../src/server/main.ts');
/** Every test starts a service, and compiling its sources would be half of that time. */
const COMPILE_CACHE = join(import.meta.dirname, '../../node_modules/.cache/node');

const FIRST_PORT = 11_000;
const PORTS_OF_A_PROCESS = 20;
const STRETCHES = 450;

async function listenAt(port: number) {
  const server = createServer().listen(port, '127.0.0.1');
  try {
    await once(server, 'listening');
    return server;
  } catch {
    return undefined;
  }
}

/** Holding its first port is the lock on a stretch. */
async function claimStretch(stretch = process.pid % STRETCHES): Promise<number> {
  const firstPort = FIRST_PORT + stretch * PORTS_OF_A_PROCESS;
  const lock = await listenAt(firstPort);
  if (!lock) return claimStretch((stretch + 1) % STRETCHES);
  lock.unref();
  return firstPort;
}

let claimedStretch: Promise<number> | undefined;
let portsTried = 0;

/**
 * The port of a service that is about to start again must stay free, so each process has a stretch of its own. All lie
 * below the ports that the desktop shell chooses from, and those that systems give to outgoing connections.
 */
export async function findFreePort(): Promise<number> {
  claimedStretch ??= claimStretch();
  const port = (await claimedStretch) + 1 + (portsTried++ % (PORTS_OF_A_PROCESS - 1));
  const server = await listenAt(port);
  if (!server) return findFreePort();
  await once(server.close(), 'close');
  return port;
}

/** The real service as a process of its own, with its own port and data. Both outlast `stop` and `start`. */
export async function startServiceProcess() {
  const port = await findFreePort();
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  const env = {
    ...process.env,
    NODE_COMPILE_CACHE: COMPILE_CACHE,
    QUORVINE_PORT: String(port),
    QUORVINE_FILES_PORT: String(await findFreePort()),
    QUORVINE_DATA_DIR: dataDir,
  };
  let child: ChildProcess | undefined;

  const start = () =>
    new Promise<void>((resolve, reject) => {
      child = spawn(process.execPath, [SERVICE_MAIN], { env, stdio: ['ignore', 'pipe', 'inherit'] });
      child.stdout?.on('data', (text) => String(text).includes('listens at') && resolve());
      child.once('exit', (status) => reject(new Error(`The service ended with status ${status}.`)));
    });

  async function stop(signal: NodeJS.Signals = 'SIGKILL') {
    if (!child || child.exitCode !== null || child.signalCode !== null) return;
    child.kill(signal);
    await once(child, 'exit');
  }

  async function dispose() {
    await stop();
    await rm(dataDir, { recursive: true, force: true, maxRetries: 5 });
  }

  await start();
  const origin = `http://127.0.0.1:${port}`;
  noteOutboxKey(origin, dataDir);
  return { origin, port, dataDir, env, start, stop, dispose };
}

export type ServiceProcess = Awaited<ReturnType<typeof startServiceProcess>>;
