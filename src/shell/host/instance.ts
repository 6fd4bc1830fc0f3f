import { randomInt } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type RequestListener, type Server } from 'node:http';
import type { HostSettings } from './hostTypes.ts';

// Below the ports that systems give to outgoing connections.
const FIRST_PORT = 20_000;
const LAST_PORT = 32_000;

// The browser may resolve the window's host name to either, so nobody else may listen at the other.
const LOOPBACK_ADDRESSES = ['127.0.0.1', '::1'];
const NO_IPV6_CODES = ['EADDRNOTAVAIL', 'EAFNOSUPPORT'];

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

/**
 * Listens at this user's port, which is chosen once: the token and all else that the page stores belong to its origin.
 * Holding the port is also the lock against a second shell, and one that no crash leaves behind.
 */
export async function claimPort(settings: HostSettings, listener: RequestListener): Promise<number> {
  const keptPort = settings.get('port');
  if (typeof keptPort === 'number') {
    if (await listenOnLoopback(keptPort, listener)) return keptPort;
    throw new Error(`Port ${keptPort} is taken: Quorvine is open already, or another program uses its window's port.`);
  }

  const port = randomInt(FIRST_PORT, LAST_PORT);
  if (!(await listenOnLoopback(port, listener))) return claimPort(settings, listener);
  settings.set('port', port);
  return port;
}
