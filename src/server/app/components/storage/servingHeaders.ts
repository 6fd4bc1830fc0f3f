import { FileType } from '#common/files/fileKinds.ts';
import { lookupTypeDefinition } from '#common/files/fileTypeUtils.ts';
import { MimeType } from '#common/media/mimeTypeConstants.ts';

const PASSIVE_TYPES = /^(image\/(png|jpeg|gif|webp|avif|bmp|x-icon)|(audio|video)\/[\w.-]+)$/;

/** The charset of a text depends on its content. */
export const TEXT = 'text/plain';

const SANDBOX = { 'Content-Security-Policy': 'sandbox' };

/** The uploader names the type, so only what cannot run is shown as what it claims to be. */
export function getServingHeaders(contentType: string, name: string): Record<string, string> {
  const { type } = lookupTypeDefinition(name);
  // A sandbox would switch the browser's viewer off.
  if (contentType === MimeType.PDF || type === FileType.PDF) return { 'Content-Type': MimeType.PDF };
  if (PASSIVE_TYPES.test(contentType)) return { 'Content-Type': contentType };
  if (contentType.startsWith('text/') || type === FileType.TEXT) {
    return { ...SANDBOX, 'Content-Type': TEXT };
  }
  // With its own type a drawing still shows as a picture, where its scripts do not run.
  const downloadType = contentType === MimeType.SVG ? contentType : MimeType.OCTET_STREAM;
  return { ...SANDBOX, 'Content-Type': downloadType, 'Content-Disposition': 'attachment' };
}
