import { join } from 'node:path';
import { launchBrowser, type WindowBounds } from './browser.ts';
import type { Host } from './hostTypes.ts';
import { locateBrowser } from './locate.ts';
import { createMessaging } from './messaging.ts';
import { ignoreFailure } from './pipe.ts';
import { startPageServer } from './server.ts';
import { openSettingsFile } from './settingsFile.ts';
import { openExternal } from './system.ts';
import { type OpenedWindow, openWindow } from './window.ts';

type HostOptions = {
  /** Holds the settings file and the browser's profile. */
  homeDir: string;
  pageDir: string;
  warn(message: string, error?: unknown): void;
};

const DEFAULT_BOUNDS: WindowBounds = { width: 1440, height: 900 };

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
  const messaging = createMessaging();

  const server = await startPageServer({
    settings,
    pageDir,
    async answerSync(channel) {
      // Requests and messages come by different ways. What the last page said on leaving must be heard first.
      await (await launch).pipe.send('Browser.getVersion');
      return messaging.answerSync(channel);
    },
    onError: (error) => warn('A request of the window failed', error),
  });

  let bounds = (settings.get('windowBounds') as WindowBounds | undefined) ?? DEFAULT_BOUNDS;
  const launch = launchBrowser({ program, profileDir: join(homeDir, 'profile'), url: `${server.origin}/`, bounds });
  // `openWindow` reports it.
  launch.catch(ignoreFailure);

  function onBounds(next: WindowBounds) {
    bounds = next;
  }
  const onLink = (address: string) => openExternal(address, (error) => warn('A link could not be opened', error));

  let window: OpenedWindow | undefined;
  let quitting: Promise<never> | undefined;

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
  process.on('exit', () => settings.set('windowBounds', bounds));

  return {
    messages: messaging.messages,
    settings,
    quit,
    // Ahead of the host's own handler, whose failure would keep the later ones from running.
    onQuit: (handler) => void process.prependListener('exit', () => handler()),
    showErrorBox: async (text) => void (await window?.alert(text)),
    async openWindow(options) {
      try {
        window = await openWindow({ browser: await launch, server, messaging, onBounds, onLink }, options);
        return window;
      } catch (error) {
        // A quit that comes this early takes the browser away, which is no failure.
        if (quitting) return quitting;
        throw error;
      }
    },
  };
}
