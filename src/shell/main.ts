import { setLogOutput } from '#client/logger/logger.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { electronAppSleep, electronAppWake, toggleSpellCheck } from '#common/electron/electronActions.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { initAutoUpdate } from './autoUpdate/autoUpdate.ts';
import { electronMainSessionIdManager } from './bridge/electronMainSessionIdManager.ts';
import { createQvTokenManager } from './bridge/qvTokenManager.ts';
import { configureRequestHeaders } from './configureRequestHeaders.ts';
import { createWindow } from './createWindow.ts';
import { initialiseUnhandledErrorHandler } from './errorHandler.ts';
import { startErrorReporter } from './errorReporter.ts';
import type { Host } from './host/hostTypes.ts';
import { mainLogger } from './mainLogger.ts';
import { configureStore } from './store/configureStore.ts';
import { createDispatch } from './store/createDispatch.ts';
import { readSpellCheckStatus } from './store/spellCheckStatus.ts';
import { attachNativeThemeEvents } from './theme/electronThemeManager.ts';

/** Settles once the window is open. */
export async function main(host: Host, outboxKeyFile: string) {
  mainLogger.info(`Quorvine App (v${getClientConfig().appVersion}): Starting main process`);
  setLogOutput({ ...mainLogger, log: mainLogger.info, debug: mainLogger.info });
  startErrorReporter();
  initialiseUnhandledErrorHandler(host);
  const { getQvToken } = createQvTokenManager(host.messages);

  initialiseElementTypes();
  electronMainSessionIdManager(host.messages);
  const store = configureStore(host, getQvToken);
  const updates = initAutoUpdate(store, host.updater);
  host.onQuit(updates.onAppQuit);
  mainLogger.info('ready');

  const dispatch = createDispatch(store);
  dispatch(toggleSpellCheck(readSpellCheckStatus(host.settings)));
  host.onPower('suspend', () => dispatch(electronAppSleep()));
  host.onPower('resume', updates.onActivation);
  host.onPower('resume', () => dispatch(electronAppWake()));
  void attachNativeThemeEvents({ store, host });

  const mainWindow = await createWindow(host, store, {
    serviceProxyRoot: configureRequestHeaders({ host, getQvToken }),
    outboxKeyFile,
  });
  void mainWindow.closed.then(() => host.quit());
}
