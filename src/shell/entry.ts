// node entry.ts <home folder> <page folder>. The home folder holds electron.config, and all that the shell keeps.
import { readFileSync } from 'node:fs';
import { enableCompileCache } from 'node:module';
import { join } from 'node:path';
import { createSessionId } from '#client/device/deviceSessionIdCreator.ts';
import { hostGlobals } from '#client/platform/environment.ts';
import { OUTBOX_KEY_FILE } from '#common/api/mailApi.ts';
import { startHost } from './host/startHost.ts';
import { mainLogger, startLogFile } from './mainLogger.ts';

const [homeDir = '', pageDir = ''] = process.argv.slice(2);

function readClientConfig() {
  try {
    return JSON.parse(readFileSync(join(homeDir, 'electron.config'), 'utf8'));
  } catch {
    console.error('=== No electron.config found ===');
    process.exit(1);
  }
}

hostGlobals.__clientconf = readClientConfig();
hostGlobals.qvSession = { sessionId: createSessionId() };
startLogFile(join(homeDir, 'main.log'));
enableCompileCache(join(homeDir, 'compiled'));

try {
  const host = await startHost({ homeDir, pageDir, warn: mainLogger.warn });
  // The rest of the shell is loaded last: the store's modules read both globals as they load, and the browser is
  // starting meanwhile.
  const { main } = await import('./main.ts');
  // The service keeps the key beside the home folder.
  await main(host, join(homeDir, '..', OUTBOX_KEY_FILE));
  if (process.connected) process.send?.('window-open');
} catch (error) {
  mainLogger.error((error as Error).message);
  process.exit(1);
}
