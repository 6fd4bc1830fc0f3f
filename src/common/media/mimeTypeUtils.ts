import { MimeType } from './mimeTypeConstants.ts';

type KnownMimeType = (typeof MimeType)[keyof typeof MimeType];

const { GIF, WEBP, JPEG, SVG, PNG } = MimeType;
const ALL_MIME_TYPES = new Set<string>(Object.values(MimeType));
const IMAGE_MIME_TYPES = new Set<string>([GIF, WEBP, JPEG, SVG, PNG]);

const isKnown = (text: string): text is KnownMimeType => ALL_MIME_TYPES.has(text);

/** The text as a known type, or nothing. It has to be the same in every letter. */
export const createMimeType = (text: string) => (isKnown(text) ? text : null);

export const isImageMimeType = (text: string) => IMAGE_MIME_TYPES.has(text);
