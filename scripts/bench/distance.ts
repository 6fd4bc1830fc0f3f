import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** Carries on what comes from one side after a while, in order. */
function carry(from: Socket, to: Socket, getDelay: () => number) {
  from.on('data', (data) => setTimeout(() => !to.destroyed && to.write(data), getDelay()));
  from.on('close', () => setTimeout(() => to.destroy(), getDelay()));
  from.on('error', () => to.destroy());
}

/** An address at which the service seems to stand `roundTrip` milliseconds away, the handshake of a connection included. */
export async function standAway(origin: string, roundTrip: number) {
  const { hostname, port } = new URL(origin);
  const server = createServer({ noDelay: true }, (client) => {
    const openAt = performance.now() + roundTrip;
    const service = connect({ host: hostname, port: Number(port), noDelay: true });
    carry(client, service, () => Math.max(openAt - performance.now(), 0) + roundTrip / 2);
    carry(service, client, () => roundTrip / 2);
  }).listen(0, hostname);
  await once(server, 'listening');

  const { port: farPort } = server.address() as AddressInfo;
  return { origin: `http://${hostname}:${farPort}`, close: () => server.close() };
}
