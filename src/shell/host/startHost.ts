import { join } from 'node:path';
import { locateBrowser } from '#chromium/locate.ts';
import { ignoreFailure } from '#chromium/pipe.ts';
import { launchBrowser } from './browser.ts';
import type { Host } from './hostTypes.ts';
import { activateRunningShell } from './instance.ts';
import { createMessaging } from './messaging.ts';
import { watchPower } from './power.ts';
import { startPageServer } from './server.ts';
import { openSettingsFile } from './settingsFile.ts';
import { openExternal, prefersDark } from './system.ts';
import { createUpdater } from './updater/createUpdater.ts';
import { type OpenedWindow, openWindow } from './window.ts';
import { readPlacement } from './windowPlacement.ts';

type HostOptions = {
  /** Holds the settings file and the browser's profile. */
  homeDir: string;
  pageDir: string;
  warn(message: string, error?: unknown): void;
};

/** "disconnect": the program that started the shell has let go of it, which unlike a signal works on Windows too. */
const QUIT_EVENTS = ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect'];

function findBrowser(env: NodeJS.ProcessEnv) {
  const hasDisplay = process.platform !== 'linux' || env.DISPLAY || env.WAYLAND_DISPLAY;
  if (!hasDisplay && env.QUORVINE_SHELL_TEST !== 'headless') throw new Error('There is no display for a window.');
  const program = locateBrowser(env);
  if (program) return program;
  throw new Error('The window needs Chromium, Chrome or Edge: install one, or name it in QUORVINE_BROWSER.');
}

/**
 * Takes the port and sets the browser going, but does not wait for it: the rest of the shell loads meanwhile.
 * Rejects with a sentence for the user.
 */
export async function startHost({ homeDir, pageDir, warn }: HostOptions): Promise<Host> {
  const program = findBrowser(process.env);
  const settings = openSettingsFile(join(homeDir, 'settings'), warn);
  if (await activateRunningShell(settings)) process.exit(0);

  const messaging = createMessaging();
  let window: OpenedWindow | undefined;
  let quitting: Promise<never> | undefined;

  const server = await startPageServer({
    settings,
    pageDir,
    async answerSync(channel) {
      // Requests and messages come by different ways. What the last page said on leaving must be heard first.
      await (await launch).pipe.send('Browser.getVersion');
      return messaging.answerSync(channel);
    },
    onActivate() {
      window?.bringToFront();
      return !quitting;
    },
    onError: (error) => warn('A request of the window failed', error),
  });

  const bounds = readPlacement(settings);
  const launch = launchBrowser({ program, profileDir: join(homeDir, 'profile'), url: `${server.origin}/`, bounds });
  // `openWindow` reports a failed start.
  launch.catch(ignoreFailure);

  async function closeAndExit(status: number) {
    await window?.close();
    await launch.then((browser) => browser.close(), ignoreFailure);
    return process.exit(status);
  }
  function quit(status = 0) {
    quitting ??= closeAndExit(status);
    return quitting;
  }
  for (const event of QUIT_EVENTS) process.on(event, () => quit());

  return {
    messages: messaging.messages,
    settings,
    updater: createUpdater({ homeDir, quit, warn }),
    quit,
    // These handlers run ahead of the host's own, whose failure would keep the later ones from running.
    onQuit: (handler) => void process.prependListener('exit', () => handler()),
    onPower: watchPower(),
    prefersDark,
    setThemeSource: (source) => window?.setThemeSource(source),
    proxyService: server.proxyService,
    openExternal: (address) => openExternal(address, (error) => warn('A link could not be opened', error)),
    async showErrorBox(message) {
      await Promise.race([window?.ask({ title: 'Error', message, buttons: ['OK'] }), window?.closed]);
    },
    async openWindow(options) {
      try {
        window = await openWindow({ browser: await launch, server, messaging, settings, warn }, options);
        return window;
      } catch (error) {
        // A quit that comes this early takes the browser away, which is no failure.
        if (quitting) return quitting;
        throw error;
      }
    },
  };
}
