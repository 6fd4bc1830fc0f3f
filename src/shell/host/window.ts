import { ignoreFailure } from '#chromium/pipe.ts';
import type { Browser } from './browser.ts';
import { controlDialogs } from './dialogs.ts';
import { announceDownloads } from './downloads.ts';
import type { HostSettings, HostWindow, HostWindowOptions, ThemeSource } from './hostTypes.ts';
import { type PressOptions, pressKeys } from './keys.ts';
import { controlMenu } from './menu.ts';
import type { Messaging } from './messaging.ts';
import type { PageServer } from './server.ts';
import { controlClosing } from './windowClosing.ts';
import { createWindowLine } from './windowLine.ts';
import { controlPlacement } from './windowPlacement.ts';
import { keepAtOrigin, reloadAfterCrash } from './windowRecovery.ts';
import { attachToWindow, type TargetInfo, type WindowTarget } from './windowTarget.ts';

type WindowSetting = {
  browser: Browser;
  server: PageServer;
  messaging: Messaging;
  settings: HostSettings;
  warn(message: string): void;
};

/** Answers the function that sets the colour scheme which the page and its frames take for the system's. */
function controlColorScheme({ page }: WindowTarget) {
  let value = '';
  const emulate = () =>
    page
      .send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })
      .catch(ignoreFailure);

  page.on('Inspector.targetReloadedAfterCrash', emulate);
  return (source: ThemeSource) => {
    value = source === 'system' ? '' : source;
    void emulate();
  };
}

/** The browser would ask for these rights as for a web site, and its window has no place to take a refusal back. */
function grantPermissions({ pipe }: Browser, origin: string) {
  for (const name of ['clipboard-read', 'notifications']) {
    pipe.send('Browser.setPermission', { permission: { name }, setting: 'granted', origin }).catch(ignoreFailure);
  }
}

/** The browser's key opens the developer tools, but does not close those that have a window of their own. */
async function toggleDevTools({ pipe }: Browser, { page }: WindowTarget) {
  const { targetInfos } = await pipe.send<{ targetInfos: TargetInfo[] }>('Target.getTargets');
  const tools = targetInfos.find(({ url }) => url.startsWith('devtools:'));
  await (tools ? pipe.send('Target.closeTarget', { targetId: tools.targetId }) : pressKeys(page, 'F12'));
}

export async function openWindow(setting: WindowSetting, options: HostWindowOptions) {
  const { browser, server, messaging, settings, warn } = setting;
  const target = await attachToWindow(browser, (address) => {
    if (URL.parse(address)?.origin !== server.origin) options.onLink(address);
  });
  const line = createWindowLine(target, server);

  line.on('listening', (documentNumber) => messaging.startDelivery(documentNumber, line.post));
  line.on('client-action', (action) => messaging.receive('client-action', action));
  line.on('qv-token', (token) => messaging.receive('qv-token', token));
  line.on('open-link', options.onLink);
  keepAtOrigin(target, server.origin, options.onLink);
  reloadAfterCrash(target, warn);
  announceDownloads(browser.pipe, line);
  grantPermissions(browser, server.origin);

  const ask = controlDialogs(line);
  const { close, requestClose, mayReload, setCloseQuestion } = controlClosing(target, line, ask);
  const { minimize, toggleFullScreen } = controlPlacement(browser.pipe, target.targetId, line, settings);
  const press = (accelerator: string, options?: PressOptions) =>
    void pressKeys(target.page, accelerator, options).catch(ignoreFailure);
  const windowRoles = {
    close: requestClose,
    quit: requestClose,
    minimize,
    togglefullscreen: toggleFullScreen,
    // On a board, the page would take these keys for its canvas. Only "Actual Size" is meant for that, too.
    zoomin: () => press('CmdOrCtrl+=', { isForBrowser: true }),
    zoomout: () => press('CmdOrCtrl+-', { isForBrowser: true }),
    resetzoom() {
      press('CmdOrCtrl+0', { isForBrowser: true });
      press('CmdOrCtrl+0');
    },
  };

  async function reload(betweenPages?: () => void) {
    if (!(await mayReload())) return;
    if (betweenPages) messaging.beforeNextPage(betweenPages);
    line.run('location.reload()');
  }
  line.on('reload', () => reload());

  const controls: HostWindow = {
    closed: target.closed.then(messaging.endDelivery),
    setCloseQuestion,
    setMenu: controlMenu(line, { windowRoles, pressKeys: press }),
    copyText: (text) => line.run(`navigator.clipboard.writeText(${JSON.stringify(text)})`, { userGesture: true }),
    toggleDevTools: () => void toggleDevTools(browser, target).catch(ignoreFailure),
    openPage: target.openPage,
    reload: (betweenPages) => void reload(betweenPages),
  };
  const setThemeSource = controlColorScheme(target);
  const bringToFront = () => void target.page.send('Page.bringToFront').catch(ignoreFailure);
  line.on('storage-failed', bringToFront);

  await line.install(options);
  server.releasePage(options.pictureOrigins);
  return { ...controls, ask, close, setThemeSource, bringToFront };
}

export type OpenedWindow = Awaited<ReturnType<typeof openWindow>>;
