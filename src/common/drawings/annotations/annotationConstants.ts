export const ANNOTATION_DISPLAY_NAME = 'Annotation';
export const ANNOTATION_MIN_WIDTH = 4;
