import type { MessageToShell } from './bridge.ts';
import type { Browser, WindowBounds } from './browser.ts';
import type { HostWindowOptions } from './hostTypes.ts';
import type { Messaging } from './messaging.ts';
import { ignoreFailure } from './pipe.ts';
import type { PageServer } from './server.ts';
import { controlClosing } from './windowClosing.ts';
import { createWindowLine } from './windowLine.ts';
import { attachToWindow, type WindowTarget } from './windowTarget.ts';

type WindowSetting = {
  browser: Browser;
  server: PageServer;
  messaging: Messaging;
  onBounds(bounds: WindowBounds): void;
  onLink(address: string): void;
};

/** The bridge stops what the page itself does; a foreign frame could still send the whole window elsewhere. */
function keepAtOrigin({ page, targetId }: WindowTarget, origin: string) {
  page.on<{ frame: { id: string; url: string; unreachableUrl?: string } }>('Page.frameNavigated', ({ frame }) => {
    const isAway = frame.id === targetId && URL.parse(frame.unreachableUrl ?? frame.url)?.origin !== origin;
    if (isAway) page.send('Page.navigate', { url: origin }).catch(ignoreFailure);
  });
}

export async function openWindow(setting: WindowSetting, options: HostWindowOptions) {
  const { browser, server, messaging } = setting;
  const target = await attachToWindow(browser);
  const line = createWindowLine(target, server);

  line.onMessage(({ channel, payload }: MessageToShell) => {
    if (channel === 'listening') messaging.startDelivery(payload, line.post);
    else if (channel === 'bounds') setting.onBounds(payload);
    else if (channel === 'open-link') setting.onLink(payload);
    else messaging.receive(channel, payload);
  });
  keepAtOrigin(target, server.origin);
  const closing = controlClosing(target, line);

  await line.install(options);
  server.releasePage();

  return {
    ...closing,
    closed: target.closed.then(messaging.endDelivery),
    alert: (text: string) =>
      target.page.send('Runtime.evaluate', { expression: `alert(${JSON.stringify(text)})` }).catch(ignoreFailure),
  };
}

export type OpenedWindow = Awaited<ReturnType<typeof openWindow>>;
