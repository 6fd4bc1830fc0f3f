import { randomUUID } from 'node:crypto';
import { buildBridgeSource, type MessageToBridge, type MessageToShell } from './bridge.ts';
import type { HostWindowOptions } from './hostTypes.ts';
import { ignoreFailure } from './pipe.ts';
import { type PageServer, SYNC_PATH } from './server.ts';
import type { WindowTarget } from './windowTarget.ts';

type ContextCreated = { context: { id: number; origin: string; auxData?: { frameId: string; isDefault: boolean } } };
type BindingCalled = { executionContextId: number; payload: string };

const BINDING_NAME = '__quorvineShell';

/** The shell's line to the bridge in the window's top page. Nothing that another frame or origin says is heard. */
export function createWindowLine({ page, targetId }: WindowTarget, { origin, cookie }: PageServer) {
  const eventName = randomUUID();
  let ownContextId: number | undefined;

  page.on<ContextCreated>('Runtime.executionContextCreated', ({ context: { id, origin: contextOrigin, auxData } }) => {
    if (auxData?.frameId === targetId && auxData.isDefault) ownContextId = contextOrigin === origin ? id : undefined;
  });

  return {
    async install({ bridgeScript, launchArguments }: HostWindowOptions) {
      const settings = { origin, syncPath: SYNC_PATH, bindingName: BINDING_NAME, eventName, launchArguments };
      await Promise.all([
        page.send('Page.enable'),
        page.send('Runtime.enable'),
        page.send('Runtime.addBinding', { name: BINDING_NAME }),
        page.send('Network.setCookie', cookie),
        page.send('Page.addScriptToEvaluateOnNewDocument', { source: buildBridgeSource(settings, bridgeScript) }),
      ]);
    },

    onMessage(listener: (message: MessageToShell) => void) {
      page.on<BindingCalled>('Runtime.bindingCalled', ({ executionContextId, payload }) => {
        if (executionContextId === ownContextId) listener(JSON.parse(payload));
      });
    },

    /** With `userGesture`, the page counts as touched by the user, without which it cannot veto its closing. */
    post(message: MessageToBridge, { userGesture = false } = {}) {
      const event = `new CustomEvent("${eventName}", { detail: ${JSON.stringify(message)} })`;
      // The window may be showing a foreign page for a moment, which must not get to see the event.
      const expression = `location.origin === "${origin}" && dispatchEvent(${event})`;
      page.send('Runtime.evaluate', { expression, userGesture }).catch(ignoreFailure);
    },
  };
}

export type WindowLine = ReturnType<typeof createWindowLine>;
