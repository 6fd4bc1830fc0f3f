import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** A socket.io acknowledgement of an action or a channel update; the service's frames are not masked. */
const ACKNOWLEDGEMENT = /43\d+\[\{"status"/;

/** A line between one client and the service that can be cut, and that can lose an answer. */
export async function startFaultyProxy(servicePort: number) {
  const sockets = new Set<Socket>();
  let isDown = false;
  let onAnswerLost: (() => void) | undefined;

  function cut() {
    isDown = true;
    for (const socket of sockets) socket.destroy();
  }

  function tie(socket: Socket, other: Socket) {
    sockets.add(socket);
    socket.setNoDelay();
    socket.on('error', () => other.destroy());
    socket.on('close', () => {
      sockets.delete(socket);
      other.end();
    });
  }

  const server = createServer((client) => {
    if (isDown) return client.destroy();

    const service = connect(servicePort, '127.0.0.1');
    tie(client, service);
    tie(service, client);
    client.pipe(service);
    service.on('data', (data) => {
      if (!onAnswerLost || !ACKNOWLEDGEMENT.test(data.toString('latin1'))) return client.write(data);
      cut();
      onAnswerLost();
      onAnswerLost = undefined;
    });
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');

  return {
    origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    cut,
    /** Cuts the line in place of passing on the next acknowledgement, and resolves then. */
    loseNextAnswer: () =>
      new Promise<void>((resolve) => {
        onAnswerLost = resolve;
      }),
    mend() {
      isDown = false;
    },
    async dispose() {
      cut();
      await once(server.close(), 'close');
    },
  };
}
