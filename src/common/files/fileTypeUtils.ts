import { FILE_KIND_DEFINITIONS, type FileKindDefinition, FileType, isFileType } from './fileKinds.ts';

const { GENERIC, AUDIO, VIDEO } = FILE_KIND_DEFINITIONS;

/** In lower case. Empty for a name without a dot, or whose only dot leads it. */
export function getFileExtension(name: string) {
  const dot = name.lastIndexOf('.');
  return dot > 0 ? name.slice(dot + 1).toLowerCase() : '';
}

export function lookupTypeDefinition(name: string): FileKindDefinition {
  const extension = getFileExtension(name);
  return Object.values(FILE_KIND_DEFINITIONS).find(({ extensions }) => extensions.includes(extension)) ?? GENERIC;
}

export const fileTypeSupportsPreviews = (type: string | undefined) =>
  isFileType(type) && Boolean(FILE_KIND_DEFINITIONS[type].preview);

export type MediaPlayerType = typeof FileType.AUDIO | typeof FileType.VIDEO;

export const getMimeTypeSupportsMediaPlayer = (mimeType = ''): MediaPlayerType | undefined =>
  [AUDIO, VIDEO].find(({ mediaPlayerMimePattern }) => mediaPlayerMimePattern?.test(mimeType))?.type;

export const showFileInDetailView = ({ name, type }: { name: string; type: string }) =>
  Boolean(getMimeTypeSupportsMediaPlayer(type) || lookupTypeDefinition(name).forcePreview);

/** A name without a known ending gets the one that its content type suggests. */
export function getFileName({ name }: { name: string }, contentType?: string | null): string {
  if (lookupTypeDefinition(name).type !== FileType.GENERIC) return name;
  // "image/svg+xml" and "text/plain; charset=utf-8" go on after the subtype.
  const subtype = contentType?.match(/\/([^/+;\s]+)/)?.[1];
  return subtype ? `${name}.${subtype}` : name;
}

/** Matched against the first bytes in hexadecimal. Sounds and films use the container of WebP too. */
const IMAGE_SIGNATURES = {
  'image/png': /^89504e47/,
  'image/jpeg': /^ffd8ff/,
  'image/gif': /^47494638/,
  'image/webp': /^52494646.{8}57454250/,
  'image/tiff': /^(49492a00|4d4d002a)/,
};

export const SIGNATURE_LENGTH = 12;

export function sniffImageContentType(bytes: Uint8Array) {
  const hex = Array.from(bytes.subarray(0, SIGNATURE_LENGTH), (byte) => byte.toString(16).padStart(2, '0')).join('');
  return Object.entries(IMAGE_SIGNATURES).find(([, signature]) => signature.test(hex))?.[0];
}
