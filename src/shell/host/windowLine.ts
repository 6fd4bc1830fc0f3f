import { randomUUID } from 'node:crypto';
import { EventEmitter, once } from 'node:events';
import { ignoreFailure } from '#chromium/pipe.ts';
import { buildBridgeSource, type MessageToBridge, type MessageToShell } from './bridge.ts';
import type { HostWindowOptions } from './hostTypes.ts';
import type { PageServer } from './server.ts';
import type { WindowTarget } from './windowTarget.ts';

type ContextCreated = { context: { id: number; origin: string; auxData?: { frameId: string; isDefault: boolean } } };
type BindingCalled = { executionContextId: number; payload: string };
type Payloads = { [Message in MessageToShell as Message['channel']]: Message['payload'] };

const BINDING_NAME = '__quorvineShell';

/** The shell's line to the bridge in the window's top page. Nothing that another frame or origin says is heard. */
export function createWindowLine({ page, targetId }: WindowTarget, { origin, cookie, syncPath }: PageServer) {
  const eventName = randomUUID();
  const messages = new EventEmitter();
  const pageEvents = new EventEmitter();
  let ownContextId: number | undefined;
  let isLoaded = false;

  function notePageGone() {
    isLoaded = false;
    pageEvents.emit('gone');
  }

  page.on<ContextCreated>('Runtime.executionContextCreated', ({ context: { id, origin: contextOrigin, auxData } }) => {
    if (auxData?.frameId !== targetId || !auxData.isDefault) return;
    ownContextId = contextOrigin === origin ? id : undefined;
    notePageGone();
  });
  page.on('Inspector.targetCrashed', notePageGone);
  page.on('Page.domContentEventFired', () => {
    isLoaded = ownContextId !== undefined;
    if (isLoaded) pageEvents.emit('load');
  });
  page.on<BindingCalled>('Runtime.bindingCalled', ({ executionContextId, payload: text }) => {
    if (executionContextId !== ownContextId) return;
    const { channel, payload }: MessageToShell = JSON.parse(text);
    messages.emit(channel, payload);
  });

  /** With `userGesture`, the page counts as touched by the user. */
  function run(code: string, { userGesture = false } = {}) {
    // The window may be showing a foreign page for a moment, which must not get to see any of the code.
    const expression = `location.origin === "${origin}" && ${code}`;
    page.send('Runtime.evaluate', { expression, userGesture }).catch(ignoreFailure);
  }

  return {
    run,

    async install({ bridgeScripts, launchArguments }: HostWindowOptions) {
      const settings = { origin, syncPath, bindingName: BINDING_NAME, eventName, launchArguments };
      await Promise.all([
        page.send('Page.enable'),
        page.send('Runtime.enable'),
        page.send('Runtime.addBinding', { name: BINDING_NAME }),
        page.send('Network.setCookie', cookie),
        page.send('Page.addScriptToEvaluateOnNewDocument', { source: buildBridgeSource(settings, bridgeScripts) }),
      ]);
    },

    on<Channel extends keyof Payloads>(channel: Channel, listener: (payload: Payloads[Channel]) => void) {
      messages.on(channel, listener);
    },

    post: (message: MessageToBridge, options?: { userGesture: boolean }) =>
      run(`dispatchEvent(new CustomEvent("${eventName}", { detail: ${JSON.stringify(message)} }))`, options),

    onPageLoad: (listener: () => void) => void pageEvents.on('load', listener),
    onPageGone: (listener: () => void) => void pageEvents.on('gone', listener),
    whenPageLoaded: async () => void (isLoaded || (await once(pageEvents, 'load'))),
  };
}

export type WindowLine = ReturnType<typeof createWindowLine>;
