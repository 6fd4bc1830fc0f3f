import { MINUTE } from '#common/utils/timeUtil.ts';

/** `total` is 0 when the sender does not say it. */
export type DownloadProgress = { loaded: number; total: number };

export function saveBlob(blob: Blob, filename: string) {
  const href = URL.createObjectURL(blob);
  Object.assign(document.createElement('a'), { href, download: filename }).click();
  // The address stays for a while: the browser reads it some time after the click.
  setTimeout(() => URL.revokeObjectURL(href), MINUTE);
}

/** A download goes past `http`: the address may be anybody's, and must not see the session token. */
export async function downloadFile(url: string, filename: string, onProgress: (progress: DownloadProgress) => void) {
  const response = await fetch(url, { credentials: 'omit' });
  if (!response.ok || !response.body) throw new Error(`The download was refused with status ${response.status}`);

  const total = Number(response.headers.get('Content-Length')) || 0;
  let loaded = 0;
  const counter = new TransformStream<Uint8Array>({
    transform(chunk, controller) {
      loaded += chunk.length;
      // The stated length is that of the compressed body.
      onProgress({ loaded, total: total && Math.max(total, loaded) });
      controller.enqueue(chunk);
    },
  });
  // The file gets a neutral type: with its own, a page could be opened under this application's origin.
  const headers = { 'Content-Type': 'application/octet-stream' };
  saveBlob(await new Response(response.body.pipeThrough(counter), { headers }).blob(), filename);
}
