import type { AppStore } from '#client/store/createAppStore.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { getElectronCloseMessage } from '#common/electron/electronSelectors.ts';
import { windowPreload } from './bridge/windowPreload.ts';
import type { Host } from './host/hostTypes.ts';

export async function createWindow(host: Host, store: AppStore) {
  const window = await host.openWindow({
    bridgeScript: windowPreload,
    launchArguments: [`--client-config=${JSON.stringify(getClientConfig())}`],
  });

  store.subscribe(() => {
    const closeMessage = getElectronCloseMessage(store.getState());
    window.setCloseQuestion(closeMessage && `${closeMessage.title}\n\n${closeMessage.message}\n\nClose anyway?`);
  });
  return window;
}
