import { createDecipheriv, createECDH, hkdfSync, randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingHttpHeaders } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import type { DesktopNotification } from '#common/notifications/desktopNotification.ts';

const PUBLIC_KEY_LENGTH = 65;
const TAG_LENGTH = 16;

/** A browser and the push service that it has subscribed to. `received` holds what it has been told, decrypted. */
export async function startPushBrowser() {
  const keys = createECDH('prime256v1');
  const publicKey = keys.generateKeys();
  const auth = randomBytes(16);

  /** As RFC 8291 has it. */
  function decrypt(body: Buffer) {
    const salt = body.subarray(0, 16);
    const cipherStart = 21 + PUBLIC_KEY_LENGTH;
    const senderKey = body.subarray(21, cipherStart);
    const derive = (secret: Uint8Array, salting: Buffer, info: (string | Buffer)[], length: number) =>
      Buffer.from(hkdfSync('sha256', secret, salting, Buffer.concat(info.map((part) => Buffer.from(part))), length));

    const secret = derive(keys.computeSecret(senderKey), auth, ['WebPush: info\0', publicKey, senderKey], 32);
    const key = derive(secret, salt, ['Content-Encoding: aes128gcm\0'], 16);
    const nonce = derive(secret, salt, ['Content-Encoding: nonce\0'], 12);
    const decipher = createDecipheriv('aes-128-gcm', key, nonce).setAuthTag(body.subarray(-TAG_LENGTH));
    const text = Buffer.concat([decipher.update(body.subarray(cipherStart, -TAG_LENGTH)), decipher.final()]);
    // A mark ends the text.
    return JSON.parse(text.subarray(0, -1).toString());
  }

  const received: { headers: IncomingHttpHeaders; message: DesktopNotification }[] = [];
  const answer = { status: 201 };
  const server = createServer(async (request, response) => {
    received.push({ headers: request.headers, message: decrypt(await buffer(request)) });
    response.writeHead(answer.status).end();
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');

  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const subscription = {
    endpoint: `${origin}/send/1`,
    keys: { p256dh: publicKey.toString('base64url'), auth: auth.toString('base64url') },
  };
  return { origin, subscription, received, answer, close: () => server.close() };
}
