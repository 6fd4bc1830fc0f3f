// The functions of this file run in the window. They get there as source text: they see their arguments and the page's
// globals, but no import and nothing else of this module.
import { readFileSync } from 'node:fs';
import type { WindowBounds } from './browser.ts';
import type { BridgeScriptHost, HostQuestion, HostWindowOptions, WindowMessageChannel } from './hostTypes.ts';
import type { Accelerators, MenuItem } from './menu.ts';
import { drawDialogs, drawNotices } from './page/dialogView.ts';
import { catchAccelerators, drawMenu, limitContextMenu } from './page/menuView.ts';
import { createOverlay } from './page/overlay.ts';
import { reportStorageFailure } from './page/storageFailure.ts';

type BridgeSettings = {
  origin: string;
  syncPath: string;
  bindingName: string;
  /** The shell speaks to the bridge through events of this name, so the page has no further global. */
  eventName: string;
  launchArguments: string[];
};

/** Actions travel as JSON text: as program text, a key "__proto__" would change the prototype. */
export type Delivery = { documentNumber: number; actions: string[] };

export type MessageToBridge =
  | Delivery
  | { isCloseVetoed: boolean }
  | { notice: string }
  | { menu: MenuItem[]; accelerators: Accelerators }
  | { id: number; question: HostQuestion }
  | { withdrawnQuestionId: number };

export type MessageToShell =
  | { channel: WindowMessageChannel; payload?: unknown }
  | { channel: 'listening'; payload: number }
  | { channel: 'bounds-changed'; payload?: undefined }
  | { channel: 'reload'; payload?: undefined }
  | { channel: 'last-bounds'; payload: WindowBounds }
  | { channel: 'menu'; payload: number }
  | { channel: 'answer'; payload: { id: number; button: number } }
  | { channel: 'open-link'; payload: string }
  | { channel: 'storage-failed'; payload?: undefined };

export type Line = { post(message: MessageToShell): void; listen(listener: (message: MessageToBridge) => void): void };

/** The binding reaches every frame of the process, foreign ones too. It is taken away in all, and kept in ours alone. */
function takeLine({ origin, bindingName, eventName }: BridgeSettings): Line | undefined {
  const binding: (text: string) => void = Reflect.get(window, bindingName);
  Reflect.deleteProperty(window, bindingName);
  if (window !== window.top || location.origin !== origin) return undefined;
  return {
    post: (message) => binding(JSON.stringify(message)),
    listen: (listener) => addEventListener(eventName, (event) => listener((event as CustomEvent).detail)),
  };
}

function createScriptHost({ post, listen }: Line, { syncPath, launchArguments }: BridgeSettings): BridgeScriptHost {
  let documentNumber: number | undefined;
  let onAction: ((action: unknown) => void) | undefined;

  function reportListening() {
    if (documentNumber && onAction) post({ channel: 'listening', payload: documentNumber });
  }

  listen((message) => {
    if (!('actions' in message) || message.documentNumber !== documentNumber) return;
    for (const text of message.actions) {
      try {
        onAction?.(JSON.parse(text));
      } catch (error) {
        reportError(error);
      }
    }
  });

  return {
    launchArguments,
    requestSync(channel) {
      const request = new XMLHttpRequest();
      request.open('POST', syncPath + channel, false);
      request.send();
      if (request.status !== 200) throw new Error(`The shell answered "${channel}" with status ${request.status}`);
      const answer = JSON.parse(request.responseText);
      if (answer.documentNumber) {
        documentNumber = answer.documentNumber;
        reportListening();
      }
      return answer.value;
    },
    send: (channel, payload) => post({ channel, payload }),
    onRemoteAction(listener) {
      onAction = listener;
      reportListening();
    },
    expose: (name, value) => void Object.defineProperty(window, name, { value }),
  };
}

/** The shell answers a veto by asking its own question. A reload raises the same event, but is no closing. */
function vetoClosing({ post, listen }: Line) {
  let isVetoed = false;
  let isReloading = false;

  listen((message) => {
    if ('isCloseVetoed' in message) isVetoed = message.isCloseVetoed;
  });
  navigation.addEventListener('navigate', ({ destination, downloadRequest }) => {
    isReloading =
      downloadRequest === null && !destination.sameDocument && new URL(destination.url).origin === location.origin;
  });
  // The browser's own reload would come without a "navigate" event. The menu takes its own keys before this.
  function handleKey(event: KeyboardEvent) {
    const isReloadKey = event.key === 'F5' || ((event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 'r');
    if (!isReloadKey) return;
    event.preventDefault();
    post({ channel: 'reload' });
  }
  addEventListener('keydown', handleKey, true);
  addEventListener('beforeunload', (event) => {
    if (isVetoed && !isReloading) event.preventDefault();
  });
}

/** The window never leaves its origin and opens no other: what lies elsewhere is for the system's browser. */
function divertLinks({ post }: Line) {
  const isOwn = (url: string) => new URL(url).origin === location.origin;

  function follow(url: string) {
    if (isOwn(url)) location.assign(url);
    else post({ channel: 'open-link', payload: url });
  }

  function handleClick(event: MouseEvent) {
    const link = event.target instanceof Element && event.target.closest('a[href]:not([download])');
    if (!(link instanceof HTMLAnchorElement) || event.defaultPrevented || event.button > 1) return;
    const wantsWindow =
      link.target === '_blank' || event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey;
    // A mail address raises no "navigate" event, so what leads elsewhere is taken here already.
    if (link.isContentEditable || (!wantsWindow && isOwn(link.href))) return;
    event.preventDefault();
    follow(link.href);
  }

  addEventListener('click', handleClick);
  addEventListener('auxclick', handleClick);
  window.open = (url) => {
    if (url) follow(new URL(url, location.href).href);
    return null;
  };
  navigation.addEventListener('navigate', (event) => {
    if (isOwn(event.destination.url) || event.downloadRequest !== null) return;
    event.preventDefault();
    follow(event.destination.url);
  });
}

/** No event tells that a window was moved, so the bounds are also read when it is left. */
function reportBounds({ post }: Line) {
  let timer: number | undefined;

  function reportChange() {
    clearTimeout(timer);
    // The browser learns of a new state a little after the new size.
    timer = window.setTimeout(() => post({ channel: 'bounds-changed' }), 200);
  }

  for (const type of ['resize', 'focus', 'blur']) addEventListener(type, reportChange);
  addEventListener('beforeunload', () => {
    post({ channel: 'last-bounds', payload: { x: screenX, y: screenY, width: outerWidth, height: outerHeight } });
  });
}

/**
 * The installed functions hear a key in this order, and all before the page does. Only the browser's own keys are the
 * page's first.
 */
const INSTALLERS = [
  drawNotices,
  drawDialogs,
  drawMenu,
  catchAccelerators,
  limitContextMenu,
  vetoClosing,
  divertLinks,
  reportBounds,
  reportStorageFailure,
];

/** The one function here that runs in the shell: it puts the others together. */
export function buildBridgeSource(settings: BridgeSettings, bridgeScripts: HostWindowOptions['bridgeScripts']) {
  const styles = readFileSync(new URL('page/overlay.css', import.meta.url), 'utf8');
  return `{
    const settings = ${JSON.stringify(settings)};
    const line = (${takeLine})(settings);
    if (line) {
      const overlay = (${createOverlay})(${JSON.stringify(styles)});
      for (const install of [${INSTALLERS}]) install(line, overlay);
      const host = (${createScriptHost})(line, settings);
      for (const run of [${bridgeScripts}]) run(host);
    }
  }`;
}
