import { logger } from '../logger/logger.ts';

/** What the browser hands over in place of its own question whether to install the application. */
type InstallPromptEvent = Event & { prompt?: () => Promise<unknown> };

let beforeInstallEvent: InstallPromptEvent | undefined;

/** Keeps the browser from asking by itself: the installation page does that. */
export function captureInstallPrompt() {
  globalThis.addEventListener?.('beforeinstallprompt', (event) => {
    event.preventDefault();
    logger.info('%cCapturing install prompt', 'color: green');
    beforeInstallEvent = event;
  });
}

export const getBeforeInstallEvent = () => beforeInstallEvent;

/** An event is good for one question. The browser sends another when the user may be asked again. */
export function askToInstall() {
  void beforeInstallEvent?.prompt?.();
  beforeInstallEvent = undefined;
}
