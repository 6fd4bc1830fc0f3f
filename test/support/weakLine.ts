import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';

type Weakness = {
  /** How much the client can send in a second. */
  bytesPerSecond?: number;
  /** In ms, for all that the service sends. */
  answerDelay?: number;
  /** Each connection breaks after so many ms. */
  lifetime?: number;
};

const TICK = 20;

/** A line between one client and the service as a phone has it on a train. */
export async function startWeakLine(servicePort: number, weakness: Weakness) {
  const { bytesPerSecond = Number.POSITIVE_INFINITY, answerDelay = 0, lifetime } = weakness;
  const sockets = new Set<Socket>();
  let bytesSent = 0;

  async function carry(client: Socket, service: Socket) {
    const step = (bytesPerSecond * TICK) / 1000;
    let freeAt = 0;
    for await (const data of client as AsyncIterable<Buffer>) {
      for (let start = 0; start < data.length; start += step) {
        const part = data.subarray(start, start + step);
        // By the clock, and not by the number of waits: each of them takes longer on a busy machine.
        freeAt = Math.max(freeAt, Date.now() - 5 * TICK) + (part.length / bytesPerSecond) * 1000;
        if (freeAt > Date.now()) await wait(freeAt - Date.now());
        bytesSent += part.length;
        service.write(part);
      }
    }
  }

  const server = createServer((client) => {
    const service = connect(servicePort, '127.0.0.1');
    function end() {
      client.destroy();
      service.destroy();
    }
    for (const socket of [client, service]) {
      sockets.add(socket);
      socket.setNoDelay().on('error', end).on('close', end);
      socket.on('close', () => sockets.delete(socket));
    }
    carry(client, service).catch(end);
    service.on('data', (data) => void setTimeout(() => client.write(data), answerDelay));
    if (lifetime) setTimeout(end, lifetime);
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');

  return {
    origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    countBytesSent: () => bytesSent,
    async dispose() {
      for (const socket of sockets) socket.destroy();
      await once(server.close(), 'close');
    },
  };
}
