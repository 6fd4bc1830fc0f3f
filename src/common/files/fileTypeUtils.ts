const EXTENSIONS_BY_KIND = {
  image: 'jpg jpeg png gif webp svg tif tiff bmp heic heif avif',
  video: 'mp4 m4v mov webm avi mkv mpg mpeg wmv',
  audio: 'mp3 m4a wav aac aif aiff flac ogg',
  document: 'pdf doc docx odt rtf pages txt md epub',
  spreadsheet: 'xls xlsx ods csv numbers',
  presentation: 'ppt pptx odp key',
  design: 'psd ai eps indd sketch fig xd',
  font: 'ttf otf woff woff2',
  archive: 'zip rar 7z tar gz',
};

const KNOWN_EXTENSIONS = new Set(Object.values(EXTENSIONS_BY_KIND).flatMap((list) => list.split(' ')));

export const isFileExtensionValidAndNotGeneric = (extension: string) => KNOWN_EXTENSIONS.has(extension.toLowerCase());

/** A name without a known ending gets the one that its content type suggests. */
export function getFileName({ name }: { name: string }, contentType?: string | null): string {
  if (isFileExtensionValidAndNotGeneric(name.slice(name.lastIndexOf('.') + 1))) return name;
  // "image/svg+xml" and "text/plain; charset=utf-8" go on after the subtype.
  const subtype = contentType?.match(/\/([^/+;\s]+)/)?.[1];
  return subtype ? `${name}.${subtype}` : name;
}

const IMAGE_SIGNATURES: Record<string, readonly number[][]> = {
  'image/png': [[0x89, 0x50, 0x4e, 0x47]],
  'image/jpeg': [[0xff, 0xd8, 0xff]],
  'image/gif': [[0x47, 0x49, 0x46, 0x38]],
  'image/webp': [[0x52, 0x49, 0x46, 0x46]],
  'image/tiff': [
    [0x49, 0x49, 0x2a, 0x00],
    [0x4d, 0x4d, 0x00, 0x2a],
  ],
};

/** Judges by the first four bytes. */
export const sniffImageContentType = (bytes: Uint8Array) =>
  Object.entries(IMAGE_SIGNATURES).find(([, signatures]) =>
    signatures.some((signature) => signature.every((byte, index) => bytes[index] === byte)),
  )?.[0];
