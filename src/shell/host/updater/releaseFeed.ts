import { createHash, verify } from 'node:crypto';
import { open } from 'node:fs/promises';
import { getSignedText, isReleaseFileName, type Release, UPDATE_FEED_FILE } from '#common/api/updateApi.ts';
import type { AutoUpdateProgress } from '#common/electron/electronActions.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { isVersion } from '#common/utils/versionNumbers.ts';
import type { UpdateFeed } from './updaterTypes.ts';

const SILENCE_LIMIT = 30 * SECOND;

/** A feed that has nothing to offer names only a version. */
export type FeedEntry = { version: string } & Partial<Record<keyof Release, unknown>>;

async function request({ url }: UpdateFeed, file: string, signal: AbortSignal) {
  const response = await fetch(`${url}/${file}`, { signal });
  if (!response.ok) throw new Error(`The update feed answered ${response.status} for ${file}.`);
  return response;
}

export async function fetchFeedEntry(feed: UpdateFeed): Promise<FeedEntry> {
  const entry = await (await request(feed, UPDATE_FEED_FILE, AbortSignal.timeout(SILENCE_LIMIT))).json();
  if (!isVersion(entry?.version)) throw new Error('The update feed names no version.');
  return entry;
}

const isRelease = (entry: FeedEntry): entry is Release =>
  isReleaseFileName(entry.file) &&
  Number.isSafeInteger(entry.size) &&
  typeof entry.sha512 === 'string' &&
  typeof entry.signature === 'string';

function verifyEntry(entry: FeedEntry, publicKey: string | undefined): Release {
  if (!publicKey) throw new Error('This build has no key to verify updates with, so it installs none.');
  if (!isRelease(entry)) throw new Error('The update feed describes its release incompletely.');
  if (!verify(null, Buffer.from(getSignedText(entry)), publicKey, Buffer.from(entry.signature, 'base64'))) {
    throw new Error('The signature of the update does not fit.');
  }
  return entry;
}

/** A download may take long, but must not stand still. */
async function* fetchChunks(feed: UpdateFeed, file: string) {
  const stop = new AbortController();
  const silence = setTimeout(() => stop.abort(new Error('The download stands still.')), SILENCE_LIMIT);
  try {
    for await (const chunk of (await request(feed, file, stop.signal)).body ?? []) {
      silence.refresh();
      yield chunk;
    }
  } finally {
    clearTimeout(silence);
  }
}

/** Resolves only when `target` holds exactly what the key's owner signed. */
export async function downloadRelease(
  feed: UpdateFeed,
  entry: FeedEntry,
  target: string,
  onProgress: (progress: AutoUpdateProgress) => void,
) {
  const { file, size, sha512 } = verifyEntry(entry, feed.publicKey);
  const hash = createHash('sha512');
  const output = await open(target, 'wx', 0o600);
  let transferred = 0;
  try {
    for await (const chunk of fetchChunks(feed, file)) {
      transferred += chunk.length;
      if (transferred > size) break;
      hash.update(chunk);
      await output.appendFile(chunk);
      onProgress({ percent: (100 * transferred) / size, transferred, total: size });
    }
  } finally {
    await output.close();
  }
  if (transferred !== size) throw new Error('The size of the download does not fit.');
  if (hash.digest('base64') !== sha512) throw new Error('The hash of the download does not fit.');
}
