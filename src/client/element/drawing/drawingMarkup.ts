import DOMPurify from 'dompurify';

/** Only what our own writer uses is let in: whoever may comment can store markup, and must not add styles or links. */
const DRAWING_VOCABULARY = {
  ALLOWED_TAGS: ['svg', 'path'],
  ALLOWED_ATTR: [
    'xmlns',
    'viewBox',
    'preserveAspectRatio',
    'class',
    'stroke',
    'stroke-width',
    'stroke-linecap',
    'fill',
    'd',
  ],
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
  KEEP_CONTENT: false,
};

export const cleanDrawingSvg = (svg: string) => DOMPurify.sanitize(svg, DRAWING_VOCABULARY);
