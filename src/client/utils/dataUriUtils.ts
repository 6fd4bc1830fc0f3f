import { lookupImageMagicBytes } from '#common/files/fileTypeInferenceUtils.ts';
import { getFileName } from '#common/files/fileTypeUtils.ts';

/** Null for a text that is not Base64. */
export function decodeBase64(text: string) {
  try {
    return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  } catch {
    return null;
  }
}

/** The name's ending follows the bytes, not the declared type. */
export async function dataUriToFile(dataUri: string, name: string): Promise<File | null> {
  const data = dataUri.match(/^data:[^;,]+;[^,]*,(.+)$/s)?.[1];
  const bytes = data ? decodeBase64(data) : null;
  return bytes && new File([bytes], getFileName({ name }, lookupImageMagicBytes(bytes)));
}
