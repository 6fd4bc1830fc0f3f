import { fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { createSessionId } from '#client/device/deviceSessionIdCreator.ts';
import { createClientConfig } from '#common/config/clientConfig.ts';
import type { NodeClientCommands } from './nodeClientMain.ts';

type NodeClientOptions = { origin: string; token: string; bufferFile: string };

/** The window's store and socket in a process of their own, which counts as the shell. */
export async function startNodeClient({ origin, token, bufferFile }: NodeClientOptions) {
  const globals = {
    qvSession: { sessionId: createSessionId() },
    __clientconf: createClientConfig({ appOrigin: origin, filesOrigin: origin }),
  };
  const setGlobals = `Object.assign(globalThis, ${JSON.stringify(globals)})`;
  const child = fork(join(import.meta.dirname, 'nodeClientMain.ts'), [token, bufferFile], {
    execArgv: ['--import', `data:text/javascript,${encodeURIComponent(setGlobals)}`],
  });
  const exit = once(child, 'exit');

  const waiting = new Map<number, (result: never) => void>();
  child.on('message', ({ id, result }: { id: number; result: never }) => waiting.get(id)?.(result));
  const nextReply = <Result>() =>
    Promise.race([
      new Promise<Result>((resolve) => waiting.set(waiting.size, resolve)),
      exit.then(([status]) => Promise.reject(new Error(`The client ended with status ${status}.`))),
    ]);

  await nextReply();
  return {
    run<Name extends keyof NodeClientCommands>(name: Name, ...args: Parameters<NodeClientCommands[Name]>) {
      child.send({ id: waiting.size, name, args });
      return nextReply<Awaited<ReturnType<NodeClientCommands[Name]>>>();
    },
    async kill() {
      child.kill('SIGKILL');
      await exit;
    },
  };
}

export type NodeClient = Awaited<ReturnType<typeof startNodeClient>>;
