import { EMBED_ORIGINS } from '../links/embeds.ts';

const INLINE_SCRIPT = /<script>([\s\S]*?)<\/script>/g;

/**
 * Lets a page run no scripts but the build's own and those that stand in its markup: text that somebody has smuggled in
 * could otherwise read the visitor's token. `hash` gives the SHA-256 of a text in Base64.
 */
export function createScriptPolicy(html: string, hash: (text: string) => string) {
  const hashes = [...html.matchAll(INLINE_SCRIPT)].map(([, script = '']) => `'sha256-${hash(script)}'`);
  return `script-src 'self' ${hashes.join(' ')}; object-src 'none'; base-uri 'none'`;
}

/** Of every page. Pictures from elsewhere come through the service. */
export const PICTURE_SOURCES = "'self' data: blob:";

/** What else a page of the service loads, besides what comes from its own address. */
export const createSourcePolicy = (filesOrigins: string[]) => {
  const files = filesOrigins.join(' ');
  return [
    "default-src 'self'",
    // Views, editors and the drag previews set styles of their own.
    "style-src 'self' 'unsafe-inline'",
    "font-src 'self' data:",
    `img-src ${PICTURE_SOURCES} ${files}`,
    // A link to a film plays it from where it lies.
    'media-src http: https: data: blob:',
    `connect-src 'self' data: blob: ${files}`,
    `frame-src ${files} ${EMBED_ORIGINS.join(' ')}`,
    "form-action 'self'",
  ].join('; ');
};
