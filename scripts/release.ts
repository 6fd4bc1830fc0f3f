/*
 * Packs the last commit together with the public half of the signing key, and passes the archive,
 * its version and the private key to `publishRelease`.
 */
import { execFileSync } from 'node:child_process';
import { createPrivateKey, createPublicKey } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { getFeedFolder } from '#server/app/components/versions/serveUpdates.ts';
import { readSettings } from '#server/settings.ts';
import { publishRelease } from './lib/publishRelease.ts';
import { UPDATE_KEY_FILE } from './lib/updateKey.ts';

const [keyFile, folder = getFeedFolder(readSettings(process.env).dataDir)] = process.argv.slice(2);
const privateKey = keyFile ? createPrivateKey(readFileSync(keyFile)) : undefined;
// Without a key file `privateKey` is undefined and fails here too, before git is run.
if (privateKey?.asymmetricKeyType !== 'ed25519') {
  console.error('Usage: npm run release -- <Ed25519 private key, kept outside the repository> [feed folder]');
  process.exit(1);
}

/**
 * Lifts the default limit on output, which a larger archive would exceed with an error. No
 * encoding is set, so the result stays a Buffer and the archive's bytes are kept.
 */
const git = (...args: string[]) => execFileSync('git', args, { maxBuffer: Number.POSITIVE_INFINITY });

const publicKey = createPublicKey(privateKey).export({ type: 'spki', format: 'pem' });
/**
 * Read from HEAD like the archive, so a version changed but not committed does not count.
 */
const { version } = JSON.parse(git('show', 'HEAD:package.json').toString());
const archive = git('archive', '--format=tar.gz', `--add-virtual-file=${UPDATE_KEY_FILE}:${publicKey}`, 'HEAD');
console.log(`Wrote ${publishRelease(folder, version, archive, privateKey).file} and its feed to ${folder}`);
