export const MimeType = {
  PDF: 'application/pdf',
  HTML: 'text/html',
  DOCX: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  MARKDOWN: 'text/markdown; charset=UTF-8',
  PLAIN_TEXT: 'text/plain; charset=UTF-8',
  GIF: 'image/gif',
  WEBP: 'image/webp',
  JPEG: 'image/jpeg',
  SVG: 'image/svg+xml',
  PNG: 'image/png',
  OCTET_STREAM: 'application/octet-stream',
  ZIP: 'application/zip',
} as const;

/** The types that are read from and written to the clipboard, and that a drag carries. */
export const DataTransferType = {
  PLAIN_TEXT: 'text/plain',
  RICH_TEXT: 'text/rtf',
  HTML: 'text/html',
  FILES: 'Files',
  ELEMENTS: 'application/quorvine-elements',
  URI_LIST: 'text/uri-list',
  JSON: 'application/json',
} as const;
