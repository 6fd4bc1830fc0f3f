export const MEDIA_TYPES = {
  IMAGE: 'IMAGE',
  VIDEO: 'VIDEO',
  AUDIO: 'AUDIO',
  RICH: 'RICH',
  MAP: 'MAP',
  DOC: 'DOC',
  PDF: 'PDF',
  NO_MEDIA: 'NO_MEDIA',
} as const;
export type MediaType = (typeof MEDIA_TYPES)[keyof typeof MEDIA_TYPES];

export const RESIZEABLE_MEDIA: readonly MediaType[] = [
  MEDIA_TYPES.IMAGE,
  MEDIA_TYPES.VIDEO,
  MEDIA_TYPES.AUDIO,
  MEDIA_TYPES.RICH,
  MEDIA_TYPES.MAP,
  MEDIA_TYPES.PDF,
];

export const FORCED_ASPECT_RATIO_MEDIA: readonly MediaType[] = [MEDIA_TYPES.IMAGE, MEDIA_TYPES.VIDEO];

/** In grid units. */
export const RICH_MEDIA_MIN_HEIGHT = 8;
