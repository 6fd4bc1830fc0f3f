/** How long, in milliseconds, a finger rests on an element before it drags it. */
export const TOUCH_START_DELAY = 300;

/** The hover kind of a pointer that is over nothing that takes the drop. */
export const UNINTERACTABLE = 'UNINTERACTABLE';

/** The undo operations that a drag starts on its way: for the boards that it opens, and for the room that it makes. */
export const MOVE_OPERATION = 'move';
export const EXTEND_OPERATION = 'extendCanvas';

export const DragSnapMode = { NONE: 0, SNAP_HORIZONTAL: 1, SNAP_VERTICAL: 2 } as const;
export type DragSnapMode = (typeof DragSnapMode)[keyof typeof DragSnapMode];

export const DragInterpolationStyle = { NONE: 0, TWO_D: 1, THREE_D: 2 } as const;
export type DragInterpolationStyle = (typeof DragInterpolationStyle)[keyof typeof DragInterpolationStyle];
