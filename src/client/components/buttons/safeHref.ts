const SAFE_PROTOCOLS = new Set(['http:', 'https:', 'blob:', 'mailto:']);
const PICTURE_DATA = /^image\/(png|jpeg|gif|webp|avif)[;,]/i;

/** Addresses come from records that other people wrote: one that could run a script gives no link. */
export function toSafeHref(address: string | undefined): string | undefined {
  if (!address) return undefined;
  try {
    // The base only lets a relative address parse.
    const { protocol, pathname } = new URL(address, 'http://localhost');
    return SAFE_PROTOCOLS.has(protocol) || (protocol === 'data:' && PICTURE_DATA.test(pathname)) ? address : undefined;
  } catch {
    return undefined;
  }
}
