import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

const LONGEST_HEADER = 14;

/** A plain request may carry several messages. */
const findUpdateNumber = (text: string) =>
  text
    .split('\x1e')
    .findLast((message) => message.includes('"ELEMENT_UPDATE"'))
    ?.match(/^42(\d+)\[/m)?.[1];

/** Tells of each chunk that a client sends whether it belongs to a message that changes an element, and of its number. */
function createUpdateDetector() {
  let isWebSocket = false;
  let unread = Buffer.alloc(0);
  return (chunk: Buffer) => {
    if (!isWebSocket) {
      const request = chunk.toString('latin1');
      isWebSocket = /^upgrade: websocket/im.test(request);
      // A client whose web socket comes a moment before the service listens again goes on with plain requests.
      return findUpdateNumber(request);
    }
    unread = Buffer.concat([unread, chunk]);
    let updateNumber: string | undefined;
    while (unread.length > LONGEST_HEADER) {
      const size = unread.readUInt8(1) & 127;
      const length = { 126: unread.readUInt16BE(2), 127: Number(unread.readBigUInt64BE(2)) }[size] ?? size;
      const mask = unread.subarray({ 126: 4, 127: 10 }[size] ?? 2);
      const message = mask.subarray(4, 4 + length);
      const text = Buffer.from(message.map((byte, index) => byte ^ mask.readUInt8(index % 4))).toString('latin1');
      updateNumber = findUpdateNumber(text) ?? updateNumber;
      if (message.length < length) break;
      unread = mask.subarray(4 + length);
    }
    return updateNumber;
  };
}

/** A line between one client and the service that can be cut, and that can lose an answer. */
export async function startFaultyProxy(servicePort: number) {
  const sockets = new Set<Socket>();
  let isDown = false;
  let onMessageCut: (() => void) | undefined;
  let onAnswerLost: (() => void) | undefined;
  /** The answer to a message in a plain request may come by another connection. */
  let lastNumber: string | undefined;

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
    const getUpdateNumber = createUpdateDetector();
    client.on('data', (data: Buffer) => {
      const updateNumber = getUpdateNumber(data);
      lastNumber = updateNumber ?? lastNumber;
      if (!onMessageCut || !updateNumber) return service.write(data);
      service.write(data.subarray(0, data.length >> 1), cut);
      client.pause();
      onMessageCut();
      onMessageCut = undefined;
    });
    service.on('data', (data) => {
      // The service's frames are not masked.
      if (!onAnswerLost || !data.includes(`43${lastNumber}[{"status"`)) return client.write(data);
      cut();
      onAnswerLost();
      onAnswerLost = undefined;
    });
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');

  return {
    origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    cut,
    /** Cuts the line in place of passing on the answer to the next element update, and resolves then. */
    loseNextAnswer: () =>
      new Promise<void>((resolve) => {
        onAnswerLost = resolve;
      }),
    /** Passes on half of the client's next element update and cuts the line, and resolves then. */
    cutWithinNextMessage: () =>
      new Promise<void>((resolve) => {
        onMessageCut = resolve;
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
