import { getBoardRoute } from '#client/routing/boardLinks.ts';
import { push } from '#client/routing/routingActions.ts';
import type { AppStore } from '#client/store/createAppStore.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { getElectronCloseMessage } from '#common/electron/electronSelectors.ts';
import { buildAppMenu } from './appMenu.ts';
import { installCookieJar } from './bridge/cookieJar.ts';
import { windowPreload } from './bridge/windowPreload.ts';
import type { Host } from './host/hostTypes.ts';
import { createDispatch } from './store/createDispatch.ts';

export async function createWindow(host: Host, store: AppStore, serviceProxyRoot: string) {
  const dispatch = createDispatch(store);

  const window = await host.openWindow({
    bridgeScripts: [windowPreload, installCookieJar],
    launchArguments: [`--client-config=${JSON.stringify({ ...getClientConfig(), serviceProxyRoot })}`],
    onLink(address) {
      const route = getBoardRoute(address);
      if (route) dispatch(push(route));
      else host.openExternal(address);
    },
  });

  window.setMenu(buildAppMenu(dispatch, store.getState, { host, window }));
  store.subscribe(() => window.setCloseQuestion(getElectronCloseMessage(store.getState())));
  return window;
}
