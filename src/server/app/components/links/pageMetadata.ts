import { decodeHTMLAttribute } from 'entities';
import { getMimeTypeSupportsMediaPlayer } from '#common/files/fileTypeUtils.ts';
import { cutText } from '#common/utils/stringUtil.ts';

const MAX_TEXT_LENGTH = 500;

// Every repetition is bounded or stops at the next tag, so that no page can make the search slow.
const TAG = /<(meta|link)\s([^<>]{0,4000})>/gi;
const ATTRIBUTE = /(?:^|\s)([\w:-]+)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"']+))/g;
const TITLE = /<title[^<>]*>([^<]*)/i;

function decodePage(data: Buffer, contentType: string) {
  const charset = `${contentType} ${data.toString('latin1', 0, 2048)}`.match(/charset=["']?([\w-]+)/i)?.[1];
  try {
    return new TextDecoder(charset).decode(data);
  } catch {
    return data.toString();
  }
}

/** The contents of the meta tags by their names, and the addresses of the link tags by their relations. */
function readTags(html: string) {
  const values = new Map<string, string>();
  for (const [, , attributes] of html.matchAll(TAG)) {
    const tag: Partial<Record<string, string>> = Object.fromEntries(
      [...attributes.matchAll(ATTRIBUTE)].map(([, name, a, b, c]) => [name.toLowerCase(), a ?? b ?? c]),
    );
    const key = (tag.property ?? tag.name ?? tag.rel)?.toLowerCase();
    const value = tag.content ?? tag.href;
    if (key && value && !values.has(key)) values.set(key, decodeHTMLAttribute(value));
  }
  return values;
}

export function readPageMetadata({ url, data, contentType }: { url: string; data: Buffer; contentType: string }) {
  const html = decodePage(data, contentType);
  const tags = readTags(html);
  const find = (...keys: string[]) => keys.map((key) => tags.get(key)).find(Boolean);
  const toText = (text = '') => cutText(text.replace(/\s+/g, ' ').trim(), MAX_TEXT_LENGTH) || undefined;
  const toAddress = (text?: string) => (text ? URL.parse(text, url)?.href : undefined);

  return {
    title: toText(find('og:title', 'twitter:title') ?? decodeHTMLAttribute(html.match(TITLE)?.[1] ?? '')),
    description: toText(find('og:description', 'description')),
    siteName: toText(find('og:site_name')),
    imageUrl: toAddress(find('og:image', 'twitter:image')),
    iconUrl: toAddress(find('apple-touch-icon', 'icon', 'shortcut icon') ?? '/favicon.ico'),
  };
}

function readFileName(url: string) {
  const [, name = ''] = URL.parse(url)?.pathname.match(/([^/]+\.\w+)$/) ?? [];
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

/** For an address that leads to a single file instead of a page. */
export const readFileMetadata = ({ url, contentType }: { url: string; contentType: string }) => ({
  title: readFileName(url) || undefined,
  imageUrl: contentType.startsWith('image/') ? url : undefined,
  playerType: getMimeTypeSupportsMediaPlayer(contentType.split(';')[0]),
});
