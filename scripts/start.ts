import { join } from 'node:path';
import { OUTBOX_KEY_FILE } from '#common/api/mailApi.ts';
import { startService } from '#server/service.ts';
import { readSettingsOrEnd } from '#server/settings.ts';
import { buildPageIfChanged } from './lib/buildPage.ts';
import { handOverToInstalledRelease } from './lib/installedRelease.ts';
import { showOpenWindow, startShell } from './lib/startShell.ts';

/** In milliseconds. Another program on the port may never answer. */
const ANSWER_TIME = 3000;

const settings = readSettingsOrEnd();

/** The port may be held by an earlier start, whose window is still to open or which has none. */
async function findRunningService() {
  const origin = `http://${settings.host}:${settings.port}`;
  const answer = await fetch(`${origin}/api/ping`, { signal: AbortSignal.timeout(ANSWER_TIME) })
    .then((response) => response.json())
    .catch(() => undefined);
  return answer?.success === true ? origin : undefined;
}

await handOverToInstalledRelease(settings, process.argv.slice(2));
const wantsWindow = !process.argv.includes('--web');

if (wantsWindow && (await showOpenWindow(settings))) {
  console.log('Quorvine is open already.');
  process.exit(0);
}
buildPageIfChanged(settings.pageDir);

const service = await startService(settings).catch(async (error: Error) => {
  const origin = await findRunningService();
  console.error(
    origin
      ? `Quorvine is running already, at ${origin}\nFor one of your own beside it, set QUORVINE_PORT and QUORVINE_FILES_PORT to free ports.`
      : error.message,
  );
  process.exit(1);
});

/** Files that an earlier start as another user has left behind may be in the way. */
function openWindow() {
  try {
    return startShell(service.origin, settings);
  } catch (error) {
    console.error((error as Error).message);
    return undefined;
  }
}
const shell = wantsWindow ? openWindow() : undefined;

/** The key opens everybody's emails, and what nobody looks at ends in a log that others may read. */
function describeOutbox(url: string) {
  if (process.stdout.isTTY) return `${url} (keep this address to yourself)`;
  const { origin, pathname } = new URL(url);
  return `${origin}${pathname} with the key in ${join(settings.dataDir, OUTBOX_KEY_FILE)}`;
}

let isEnding = false;

/** The window goes first, so that its last edits still find the service. */
async function end(status: number) {
  if (isEnding) return;
  isEnding = true;
  await shell?.quit();
  await service.close();
  process.exit(status);
}
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(0));

if (await shell?.hasOpenedWindow) void shell?.ended.then(end);
else if (wantsWindow && !isEnding) console.log('No window was opened. Use Quorvine in a browser instead.');
if (!isEnding) {
  console.log(`Quorvine is ready at ${settings.url ?? service.origin}`);
  if (process.env.QUORVINE_BROWSER && !settings.browser.program)
    console.error(`QUORVINE_BROWSER names no program: there is no "${process.env.QUORVINE_BROWSER}".`);
  if (service.outboxUrl) console.log(`Its emails can be read at ${describeOutbox(service.outboxUrl)}`);
}
