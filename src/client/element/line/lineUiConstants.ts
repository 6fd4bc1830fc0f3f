export const LINE_POINT_DRAG_START = 'LINE_POINT_DRAG_START';

/** The width in pixels of the invisible band along a line that takes the pointer. */
export const LINE_HIT_AREA = 20;
