import { findWebAndMailAddresses } from '#common/validation/webAddresses.ts';

const DEFAULT_PROTOCOL = 'https';

const LINK_PROTOCOLS = new Set(['http:', 'https:', 'mailto:', 'tel:', 'sms:']);

const parseUrl = (text: string) => (URL.canParse(text) ? new URL(text) : undefined);

export const isLinkAnEmail = (text: string) => text.includes('@') && !text.includes('/');

/** The absolute address that a typed one stands for, or the text itself when it is none. */
function createUsableUrl(text: string, protocol = DEFAULT_PROTOCOL): string {
  // To the parser, the host of "example.com:8080" would be a scheme.
  const absolute = /^[^/:]+\.[^/:]+:\d+(?:[/?#]|$)/.test(text) ? undefined : parseUrl(text);
  return (absolute ?? parseUrl(isLinkAnEmail(text) ? `mailto:${text}` : `${protocol}://${text}`))?.href ?? text;
}

/** Other people write the addresses: one that could run a script or start a program is never set, drawn or opened. */
export function toSafeLinkUrl(address: unknown): string | undefined {
  const url = typeof address === 'string' && address ? parseUrl(createUsableUrl(address)) : undefined;
  return url && LINK_PROTOCOLS.has(url.protocol) ? url.href : undefined;
}

/** The text is one address and nothing else. */
export const isAddress = (text: string) => findWebAndMailAddresses(text)[0]?.[0] === text;
