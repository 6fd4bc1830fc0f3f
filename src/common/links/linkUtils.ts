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

/** A name in which letters of other scripts look like Latin ones, and nothing else tells it from another. */
const LOOKALIKE_HOST = /^(?=.*[^!-~])[!-~ɑɡοανικρυаеорсухіјѕһӏԁԛԝ]+$/i;

/**
 * The host as the address writes it, unless that would pass for another. `URL` answers that of "münchen.de" as
 * "xn--mnchen-3ya.de".
 */
export function getHostText(text: string) {
  const url = toLinkUrl(text) ?? '';
  const written = /^https?:\/\/([^/\\:@?#]+)/i.exec(url)?.[1] ?? '';
  const hostname = URL.parse(url)?.hostname;
  const isTrue = URL.parse(`http://${written}`)?.hostname === hostname && !LOOKALIKE_HOST.test(written);
  return isTrue ? written : hostname;
}
