import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { electronMainSessionIdManager } from './bridge/electronMainSessionIdManager.ts';
import { createQvTokenManager } from './bridge/qvTokenManager.ts';
import { createWindow } from './createWindow.ts';
import { initialiseUnhandledErrorHandler } from './errorHandler.ts';
import type { Host } from './host/hostTypes.ts';
import { mainLogger } from './mainLogger.ts';
import { configureStore } from './store/configureStore.ts';

/** Settles once the window is open. */
export async function main(host: Host) {
  mainLogger.info(`Quorvine App (v${getClientConfig().appVersion}): Starting main process`);
  initialiseUnhandledErrorHandler(host);
  const { getQvToken } = createQvTokenManager(host.messages);

  initialiseElementTypes();
  electronMainSessionIdManager(host.messages);
  const store = configureStore(host, getQvToken);
  mainLogger.info('ready');

  const mainWindow = await createWindow(host, store);
  void mainWindow.closed.then(() => host.quit());
}
