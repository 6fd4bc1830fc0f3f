/** Each name is also the content key under which an element keeps the feature's state. */
export const ELEMENT_FEATURES = {
  DOCUMENT: 'document',
  CLONE: 'clone',
  DESCRIPTION: 'description',
  TRANSPARENT: 'transparent',
  HEADER: 'header-card',
} as const;
export type ElementFeature = (typeof ELEMENT_FEATURES)[keyof typeof ELEMENT_FEATURES];
