export const STORAGE_PATH = '/storage';

const STORED_FILE_URL = new RegExp(`^https?://[^/]+(${STORAGE_PATH}/(\\w+)/[^/\\\\?#]+)([?#].*)?$`);

/** The host does not count: the service has several names, and may have moved since the address was stored. */
export function parseStoredFileUrl(url: unknown) {
  const match = typeof url === 'string' && url.match(STORED_FILE_URL);
  return match ? { path: match[1], id: match[2] } : undefined;
}

/** Where a stored file is to be found today. Nothing for any other address. */
export function relocateStoredFileUrl(url: unknown, filesOrigin: string | undefined) {
  const stored = parseStoredFileUrl(url);
  return stored && filesOrigin ? filesOrigin + stored.path : undefined;
}
