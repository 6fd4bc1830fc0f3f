import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import type { HostSettings } from './hostTypes.ts';

// A key that is part of the program hides the content from a glance and shows damage. The file's mode protects it.
const KEY = createHash('sha256').update('qV7n2Lx9Rb').digest();
const CIPHER = 'aes-256-gcm';
const IV_LENGTH = 12;
const TAG_LENGTH = 16;

type Values = Record<string, unknown>;

function encrypt(values: Values) {
  const iv = randomBytes(IV_LENGTH);
  const cipher = createCipheriv(CIPHER, KEY, iv);
  return Buffer.concat([iv, cipher.update(JSON.stringify(values)), cipher.final(), cipher.getAuthTag()]);
}

function decrypt(bytes: Buffer): Values {
  const decipher = createDecipheriv(CIPHER, KEY, bytes.subarray(0, IV_LENGTH), { authTagLength: TAG_LENGTH });
  decipher.setAuthTag(bytes.subarray(-TAG_LENGTH));
  const text = Buffer.concat([decipher.update(bytes.subarray(IV_LENGTH, -TAG_LENGTH)), decipher.final()]);
  return JSON.parse(text.toString());
}

export function openSettingsFile(file: string, warn: (message: string) => void): HostSettings {
  function read(): Values {
    if (!existsSync(file)) return {};
    const bytes = readFileSync(file);
    try {
      return decrypt(bytes);
    } catch {
      renameSync(file, `${file}.damaged`);
      warn(`The settings could not be read and start anew. The old ones are kept as ${file}.damaged`);
      return {};
    }
  }

  /** The file is whole at every moment, also after a power cut. */
  function set(key: string, value: unknown) {
    writeFileSync(`${file}.new`, encrypt({ ...read(), [key]: value }), { mode: 0o600, flush: true });
    renameSync(`${file}.new`, file);
  }

  return { get: (key) => read()[key], set, delete: (key) => set(key, undefined) };
}
