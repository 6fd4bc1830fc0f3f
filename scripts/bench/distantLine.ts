// The thread of `standAway`: a line whose ends stand `roundTrip` milliseconds apart, the handshake of a connection included.
import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { parentPort, workerData } from 'node:worker_threads';

const { hostname, port, roundTrip }: { hostname: string; port: number; roundTrip: number } = workerData;

/** Carries on what comes from one side after a while, in order. */
function carry(from: Socket, to: Socket, getDelay: () => number) {
  from.on('data', (data) => setTimeout(() => !to.destroyed && to.write(data), getDelay()));
  from.on('close', () => setTimeout(() => to.destroy(), getDelay()));
  from.on('error', () => to.destroy());
}

const server = createServer({ noDelay: true }, (client) => {
  const openAt = performance.now() + roundTrip;
  const service = connect({ host: hostname, port, noDelay: true });
  carry(client, service, () => Math.max(openAt - performance.now(), 0) + roundTrip / 2);
  carry(service, client, () => roundTrip / 2);
}).listen(0, hostname);

await once(server, 'listening');
parentPort?.postMessage((server.address() as AddressInfo).port);
