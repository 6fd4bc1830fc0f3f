import { MimeType } from '../media/mimeTypeConstants.ts';

export const BOARD_EXPORT_MEDIA = 'BOARD_EXPORT_MEDIA';
export const BOARD_EXPORT_MEDIA_RESET = 'BOARD_EXPORT_MEDIA_RESET';

/** A board is exported as it is laid out, or its content as a document. */
export const ExportFormat = { canvas: 'canvas', linear: 'linear' } as const;
export type ExportFormat = keyof typeof ExportFormat;

export const ExportQuality = { regular: 'regular', high: 'high' } as const;
export type ExportQuality = keyof typeof ExportQuality;

export const ExportMimeType = {
  PDF: MimeType.PDF,
  PNG: MimeType.PNG,
  DOCX: MimeType.DOCX,
  MARKDOWN: MimeType.MARKDOWN,
  PLAIN_TEXT: MimeType.PLAIN_TEXT,
} as const;
export type ExportMimeType = (typeof ExportMimeType)[keyof typeof ExportMimeType];

export const LIMIT_EXCEEDED_ERROR = 'LimitExceededError';
