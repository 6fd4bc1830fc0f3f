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
