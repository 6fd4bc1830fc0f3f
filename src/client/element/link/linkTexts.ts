import { toLinkUrl } from '#common/links/linkUtils.ts';

/** The host as the address writes it. The browser would answer that of "münchen.de" as "xn--mnchen-3ya.de". */
export function getHostText(text: string) {
  const url = toLinkUrl(text) ?? '';
  const written = /^https?:\/\/([^/\\:@?#]+)/i.exec(url)?.[1] ?? '';
  const hostname = URL.parse(url)?.hostname;
  return URL.parse(`http://${written}`)?.hostname === hostname ? written : hostname;
}

/** An address copied from a browser, with its words in their own script. Characters other than letters stay encoded. */
export const toReadableUrl = (url: string) =>
  url.replace(/(%[89a-f][\da-f])+/gi, (encoded) => {
    try {
      const decoded = decodeURIComponent(encoded);
      return /^[\p{L}\p{M}\p{N}]+$/u.test(decoded) ? decoded : encoded;
    } catch {
      return encoded;
    }
  });
