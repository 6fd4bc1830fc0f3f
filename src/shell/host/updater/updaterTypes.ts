import type { AutoUpdateProgress } from '#common/electron/electronActions.ts';

/** Without `publicKey` (PEM) a newer release is found, but never downloaded. */
export type UpdateFeed = { url: string; publicKey?: string };

type UpdaterEvents = {
  'checking-for-update': [];
  'update-not-available': [];
  'update-available': [{ version: string }];
  'download-progress': [AutoUpdateProgress];
  'update-downloaded': [{ version: string }];
  /** This event also comes when `check` or `download` rejects. */
  error: [Error];
};

export type HostUpdater = {
  setFeed(feed: UpdateFeed): void;
  on<Event extends keyof UpdaterEvents>(event: Event, listener: (...details: UpdaterEvents[Event]) => void): void;
  /** Joins a check that is under way. Downloads nothing. */
  check(): Promise<void>;
  /** Fetches, verifies and unpacks the release that the last check found. Joins a download that is under way. */
  download(): Promise<void>;
  /** Leaves the downloaded release for the next start, and says whether there was one. Synchronous. */
  install(): boolean;
  /** Without a downloaded release the application goes on running. */
  quitAndInstall(): void;
};
