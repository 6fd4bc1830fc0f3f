import { ELEMENT_DISPLAY_MODES } from '../elements/elementConstants.ts';
import { MINUTE } from '../utils/timeUtil.ts';

export const FILE_DISPLAY_NAME = 'File';

// These sizes are in bytes.
export const DEFAULT_FILE_MAX_SIZE = 1e9;
export const MAX_IMAGE_SIZE = 50e6;

/** The width is in grid units. */
export const FILE_MIN_WIDTH_GRID = 20;

/** How long after its upload a file's preview is waited for. */
export const FILE_PREVIEW_TIMEOUT = 5 * MINUTE;

/** What an image element can show. Any other picture becomes a file with a preview. */
export const IMAGE_ELEMENT_MIME_PATTERN = /^image\/(png|jpeg|gif|webp|avif|svg\+xml)$/;

/** File managers leave these files in folders. */
export const BLOCKED_FILENAMES: readonly string[] = ['.DS_Store', 'Thumbs.db', 'desktop.ini'];

/** Files with these endings run at a double click. */
export const BLOCKED_FILE_EXTENSIONS: readonly string[] = [
  'exe',
  'com',
  'bat',
  'cmd',
  'msi',
  'scr',
  'pif',
  'vbs',
  'lnk',
];

export const ATTACHMENT_FILE_TYPES = { FILE: 'FILE', IMAGE: 'IMAGE' } as const;
export type AttachmentFileType = keyof typeof ATTACHMENT_FILE_TYPES;

/** The content of a file that shows as a card, with its preview or player. */
export const AS_DETAIL_CARD = { displayMode: ELEMENT_DISPLAY_MODES.DETAIL_VIEW, showMedia: true };
