import { execFileSync } from 'node:child_process';
import { generateKeyPairSync } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

export function createReleaseKeys() {
  const { publicKey, privateKey } = generateKeyPairSync('ed25519');
  return { publicKey: publicKey.export({ type: 'spki', format: 'pem' }).toString(), privateKey };
}

/** The archive of a tiny release. By default each of its commands only prints its name. */
export function buildArchive(version: string, runScript = `console.log('${version}', process.argv[2]);`) {
  const folder = mkdtempSync(join(tmpdir(), 'quorvine-test-'));
  mkdirSync(join(folder, 'scripts'));
  writeFileSync(join(folder, 'package.json'), JSON.stringify({ version }));
  writeFileSync(join(folder, 'scripts/run.js'), runScript);
  const archive = execFileSync('tar', ['-czf', '-', '.'], { cwd: folder });
  rmSync(folder, { recursive: true });
  return archive;
}
