import axios from 'axios';

export type FileHeadInfo = { url: string; size: number; modifiedTime: number; mime?: string; error?: unknown };

// A client of its own, because the address may be anybody's and must not see the session token.
const requester = axios.create({ timeout: 21_000 });

/** Never rejects. A size or time that is not known is 0. */
export async function requestFileHead(url: string): Promise<FileHeadInfo> {
  try {
    const { headers } = await requester.head(url);
    return {
      url,
      size: Number(headers['content-length']) || 0,
      mime: headers['content-type']?.toString(),
      modifiedTime: Date.parse(headers['last-modified']) || 0,
    };
  } catch (error) {
    return { error, url, size: 0, modifiedTime: 0 };
  }
}
