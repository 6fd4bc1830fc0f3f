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

const PORTS_OF_A_PROCESS = 20;
/**
 * Tests that run side by side would now and then choose the same port, so each process has a stretch of its own. All
 * lie below the ports that systems give to outgoing connections: one of those could take the port of a service that is
 * about to start again.
 */
const firstPort = 11_000 + (process.pid % 1000) * PORTS_OF_A_PROCESS;
let portsTried = 0;

export async function findFreePort(): Promise<number> {
  const port = firstPort + (portsTried++ % PORTS_OF_A_PROCESS);
  const server = createServer().listen(port, '127.0.0.1');
  try {
    await once(server, 'listening');
  } catch {
    return findFreePort();
  }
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
