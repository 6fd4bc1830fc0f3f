import { urlValidator } from '../validation/validators/textValidators.ts';

/** Whether the text is one web address and nothing else. */
export const isTextLink = (text: string | null | undefined) => !!text && !urlValidator(text);

/** The address as a browser can open it. Nothing for other schemes than the web's: it may be anybody's text. */
export function toLinkUrl(text: string | null | undefined) {
  const address = text?.trim();
  if (!address || /\s/.test(address)) return undefined;
  if (/^https?:\/\/[^/]/i.test(address)) return address;
  return /^[\p{L}\d._-]+(:\d+)?([/?#]|$)/u.test(address) ? `https://${address}` : undefined;
}

/** The host as the address writes it. `URL` answers that of "münchen.de" as "xn--mnchen-3ya.de". */
export function getHostText(text: string) {
  const url = toLinkUrl(text) ?? '';
  const written = /^https?:\/\/([^/\\:@?#]+)/i.exec(url)?.[1] ?? '';
  const hostname = URL.parse(url)?.hostname;
  return URL.parse(`http://${written}`)?.hostname === hostname ? written : hostname;
}
