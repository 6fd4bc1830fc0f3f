export const ANNOTATION_DISPLAY_NAME = 'Annotation';
