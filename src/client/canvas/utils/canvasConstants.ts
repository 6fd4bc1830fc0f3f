import type { Size } from '#common/maths/geometry/geometryTypes.ts';

export const CANVAS_VIEWPORT_ID = 'canvas-viewport';
export const EXPORT_ROOT_ELEMENT_ID = 'export-root';

export const EMPTY_CANVAS_SIZE: Size = { width: 0, height: 0 };
