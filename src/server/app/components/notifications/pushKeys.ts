import { generateKeyPairSync } from 'node:crypto';
import { readSecretFile } from '#server/database/secretFile.ts';

type PushKeys = { publicKey: string; privateKey: string };

const decode = (text = '') => Buffer.from(text, 'base64url');

/** Makes keys in the form in which browsers and push services take them. */
function createPushKeys(): PushKeys {
  const { x, y, d = '' } = generateKeyPairSync('ec', { namedCurve: 'P-256' }).privateKey.export({ format: 'jwk' });
  const publicKey = Buffer.concat([Buffer.of(4), decode(x), decode(y)]).toString('base64url');
  return { publicKey, privateKey: d };
}

/** A browser's subscription holds for one pair of keys, so they stay the same from start to start. */
export const readPushKeys = (dataDir: string): PushKeys =>
  JSON.parse(readSecretFile(dataDir, 'push-keys', () => JSON.stringify(createPushKeys())).toString());
