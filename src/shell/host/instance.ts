import { randomInt, randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type RequestListener, type Server } from 'node:http';
import type { HostSettings } from './hostTypes.ts';

// The shell's port lies below those that systems give to outgoing connections.
const FIRST_PORT = 20_000;
const LAST_PORT = 32_000;

// The browser may resolve the window's host name to either address, so nobody else may listen at the other.
const LOOPBACK_ADDRESSES = ['127.0.0.1', '::1'];
const NO_IPV6_CODES = ['EADDRNOTAVAIL', 'EAFNOSUPPORT'];

const ACTIVATE_PATH = '/host/activate/';
const ACTIVATED = 'activated';
const ACTIVATE_TIMEOUT = 3000;

/** Answers false when the port is taken. */
async function listenOnLoopback(port: number, listener: RequestListener) {
  const servers: Server[] = [];
  for (const address of LOOPBACK_ADDRESSES) {
    const server = createServer(listener).listen(port, address);
    try {
      await once(server, 'listening');
      servers.push(server);
    } catch (error) {
      const { code = '' } = error as NodeJS.ErrnoException;
      if (servers.length > 0 && NO_IPV6_CODES.includes(code)) continue;
      for (const opened of servers) opened.close();
      if (code === 'EADDRINUSE') return false;
      throw error;
    }
  }
  return true;
}

async function listenAtKeptPort(settings: HostSettings, listener: RequestListener): Promise<number> {
  const keptPort = settings.get('port');
  if (typeof keptPort === 'number') {
    if (await listenOnLoopback(keptPort, listener)) return keptPort;
    throw new Error(`Port ${keptPort}, which the window needs, is taken by another program.`);
  }

  const port = randomInt(FIRST_PORT, LAST_PORT);
  if (!(await listenOnLoopback(port, listener))) return listenAtKeptPort(settings, listener);
  settings.set('port', port);
  return port;
}

/**
 * Listens at this user's port, which is chosen once: the token and all else that the page stores belong to its origin.
 * Holding the port is also the lock against a second shell, and one that no crash leaves behind.
 */
export async function claimPort(settings: HostSettings, onActivate: () => boolean, listener: RequestListener) {
  const runKey = randomUUID();
  const port = await listenAtKeptPort(settings, (request, response) => {
    if (request.url === ACTIVATE_PATH + runKey) response.end(onActivate() ? ACTIVATED : '');
    else listener(request, response);
  });
  settings.set('runKey', runKey);
  return port;
}

/** Answers whether a shell of this user is running, and has brought its window to the front. */
export async function activateRunningShell(settings: HostSettings) {
  try {
    const [port, runKey] = [settings.get('port'), settings.get('runKey')];
    if (!port || !runKey) return false;
    const signal = AbortSignal.timeout(ACTIVATE_TIMEOUT);
    const answer = await fetch(`http://127.0.0.1:${port}${ACTIVATE_PATH}${runKey}`, { method: 'POST', signal });
    return (await answer.text()) === ACTIVATED;
  } catch {
    return false;
  }
}
