/** The patterns are matched against the first bytes in hexadecimal. Sounds and films use the container of WebP too. */
const IMAGE_SIGNATURES = {
  'image/png': /^89504e47/,
  'image/jpeg': /^ffd8ff/,
  'image/gif': /^47494638/,
  'image/webp': /^52494646.{8}57454250/,
  'image/tiff': /^(49492a00|4d4d002a)/,
};

const SIGNATURE_LENGTH = 12;

/** The part of a browser's file that is needed here. */
type ReadableFile = { type: string; slice(start: number, end: number): { arrayBuffer(): Promise<ArrayBuffer> } };

export function lookupImageMagicBytes(bytes: Uint8Array) {
  const hex = Array.from(bytes.subarray(0, SIGNATURE_LENGTH), (byte) => byte.toString(16).padStart(2, '0')).join('');
  return Object.entries(IMAGE_SIGNATURES).find(([, signature]) => signature.test(hex))?.[0];
}

/** The declared type, or else the one that the first bytes tell. Never rejects. */
export async function inferFileMimeType(file: ReadableFile) {
  if (file.type) return file.type;
  const head = file.slice(0, SIGNATURE_LENGTH).arrayBuffer();
  return lookupImageMagicBytes(new Uint8Array(await head.catch(() => new ArrayBuffer())));
}
