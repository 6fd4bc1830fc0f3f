import { sendRequest } from './sendRequest.ts';

export type FileHeadInfo = { url: string; size: number; modifiedTime: number; mime?: string; error?: unknown };

/** Never rejects. A size or time that is not known is 0. */
export async function requestFileHead(url: string): Promise<FileHeadInfo> {
  try {
    // The request passes `http` by: the address may be anybody's, and must not see the session token.
    const { headers } = await sendRequest({ url, method: 'head' });
    return {
      url,
      size: Number(headers['content-length']) || 0,
      mime: headers['content-type'],
      modifiedTime: Date.parse(headers['last-modified'] ?? '') || 0,
    };
  } catch (error) {
    return { error, url, size: 0, modifiedTime: 0 };
  }
}
