import { EventEmitter } from 'node:events';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import { isNewerVersion } from '#common/utils/versionNumbers.ts';
import { downloadRelease, type FeedEntry, fetchFeedEntry } from './releaseFeed.ts';
import { getReleaseFolders } from './releaseFolders.ts';
import type { HostUpdater, UpdateFeed } from './updaterTypes.ts';

type UpdaterOptions = { homeDir: string; quit(): void; warn(message: string, error: unknown): void };

export function createUpdater({ homeDir, quit, warn }: UpdaterOptions): HostUpdater {
  // An "error" that nobody listens to would be thrown.
  const events = new EventEmitter().on('error', () => {});
  const folders = getReleaseFolders(homeDir);
  let feed: UpdateFeed | undefined;
  let found: FeedEntry | undefined;
  let stagedVersion: string | undefined;

  function oneAtATime(run: () => Promise<void>) {
    let running: Promise<void> | undefined;
    return () => {
      running ??= run()
        .catch((error) => {
          events.emit('error', error);
          throw error;
        })
        .finally(() => {
          running = undefined;
        });
      return running;
    };
  }

  async function check() {
    events.emit('checking-for-update');
    if (!feed) throw new Error('This build names no update feed.');
    const entry = await fetchFeedEntry(feed);
    found = isNewerVersion(entry.version, APP_VERSION) ? entry : undefined;
    if (found) events.emit('update-available', { version: found.version });
    else events.emit('update-not-available');
  }

  async function download() {
    const [source, entry] = [feed, found];
    if (!source || !entry) throw new Error('No update has been found.');
    await folders.stage(entry.version, (archive) =>
      downloadRelease(source, entry, archive, (progress) => events.emit('download-progress', progress)),
    );
    stagedVersion = entry.version;
    events.emit('update-downloaded', { version: entry.version });
  }

  function install() {
    if (!stagedVersion) return false;
    try {
      folders.installStaged(stagedVersion);
      stagedVersion = undefined;
      return true;
    } catch (error) {
      // During a quit no window is left to show the event in.
      warn('The update could not be installed', error);
      events.emit('error', error);
      return false;
    }
  }

  return {
    setFeed(next) {
      feed = next;
    },
    on: (event, listener) => void events.on(event, listener as (...details: unknown[]) => void),
    check: oneAtATime(check),
    download: oneAtATime(download),
    install,
    quitAndInstall() {
      if (install()) quit();
    },
  };
}
