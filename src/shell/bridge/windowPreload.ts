import type { BridgeAction, DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import type { BridgeScriptHost } from '../host/hostTypes.ts';

/** Runs in the window before the page. It gets there as source text, so it can use nothing else of this module. */
export function windowPreload(host: BridgeScriptHost) {
  const configArgument = host.launchArguments.find((argument) => argument.startsWith('--client-config')) ?? '';
  host.expose('__clientconf', JSON.parse(configArgument.slice(configArgument.indexOf('=') + 1)));

  const desktopIntegration: DesktopIntegration = {
    requestStateSync: () => host.requestSync('sync-request-state'),
    requestSessionIdSync: () => host.requestSync('sync-request-session-id') as string,
    registerRemoteListener: (listener) => host.onRemoteAction((action) => listener(null, action as BridgeAction)),
    sendClientAction: (action) => host.send('client-action', action),
    addFullscreenClass: () => document.body.classList.add('electron-fullscreen'),
    removeFullscreenClass: () => document.body.classList.remove('electron-fullscreen'),
    setQvToken: (token) => host.send('qv-token', token),
  };
  host.expose('desktopIntegration', desktopIntegration);

  // The manifest is for installing the web page. After a reload, the browser may have asked for it by then.
  addEventListener('DOMContentLoaded', () => document.querySelector('link[rel=manifest]')?.remove());

  matchMedia('(display-mode: fullscreen)').addEventListener('change', ({ matches }) => {
    if (matches) desktopIntegration.addFullscreenClass();
    else desktopIntegration.removeFullscreenClass();
  });
}
