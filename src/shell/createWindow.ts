/*
 * Opens the application's window and ties it to the store. The client configuration travels as a
 * launch argument, which windowPreload reads back inside the window. Links that the window hands
 * over become a board route, the outbox page or a call to the system's browser, and store changes
 * renew the question asked at closing.
 */
import { readFileSync } from 'node:fs';
import { compact } from 'es-toolkit';
import { getBoardRoute } from '#client/routing/boardLinks.ts';
import { push } from '#client/routing/routingActions.ts';
import type { AppStore } from '#client/store/createAppStore.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { getOutboxKeyPath, OUTBOX_PAGE } from '#common/api/mailApi.ts';
import { getElectronCloseMessage } from '#common/electron/electronSelectors.ts';
import { buildAppMenu } from './appMenu.ts';
import { installCookieJar } from './bridge/cookieJar.ts';
import { windowPreload } from './bridge/windowPreload.ts';
import type { Host } from './host/hostTypes.ts';
import { createDispatch } from './store/createDispatch.ts';

type WindowSources = { serviceProxyRoot: string; outboxKeyFile: string };

export async function createWindow(host: Host, store: AppStore, { serviceProxyRoot, outboxKeyFile }: WindowSources) {
  const dispatch = createDispatch(store);
  const { apiRoot = '', aws } = getClientConfig();
  const outboxUrl = apiRoot + OUTBOX_PAGE;

  // The order of the scripts matters: installCookieJar reads the configuration that windowPreload
  // exposes.
  const window = await host.openWindow({
    bridgeScripts: [windowPreload, installCookieJar],
    pictureOrigins: compact([apiRoot, aws?.s3MediaStorageUrl]),
    launchArguments: [`--client-config=${JSON.stringify({ ...getClientConfig(), serviceProxyRoot })}`],
    onLink(address) {
      const route = getBoardRoute(address);
      // A board opens in the present page through the store, without loading a new one.
      if (route) dispatch(push(route));
      else if (address === outboxUrl) openOutbox();
      else host.openExternal(address);
    },
  });

  /** Whoever uses this computer can read the addresses with which programs are started, so no other gets the key. */
  function openOutbox() {
    // Read at each opening, so a changed key file counts without a restart. A line break at its
    // end is cut off.
    const key = readFileSync(outboxKeyFile, 'utf8').trim();
    window.openPage(apiRoot + getOutboxKeyPath(key));
  }

  window.setMenu(buildAppMenu(dispatch, store.getState, { host, window }));
  // Kept current with the store, so the question is known before somebody closes the window.
  store.subscribe(() => window.setCloseQuestion(getElectronCloseMessage(store.getState())));
  return window;
}
