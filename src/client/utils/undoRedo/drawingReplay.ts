import type { ElementChanges, ElementMoveAndUpdateAction, ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';

/** The undo or redo of strokes, laid over what others have drawn since. Empty when none of it is left. */
type DrawingReplay = (element: MaybeElement, update: ElementUpdate, left: ElementChanges) => ElementUpdate[];

/** The same for an annotation, whose place and width are the frame of its strokes. */
type AnnotationReplay = (
  element: MaybeElement,
  action: ElementMoveAndUpdateAction,
  left: ElementMoveAndUpdateAction,
) => ElementMoveAndUpdateAction | undefined;

// Filled in by the code that saves drawings: that is loaded late, but before there is one to replay.
export const drawingReplay: { current?: DrawingReplay } = {};
export const annotationReplay: { current?: AnnotationReplay } = {};
