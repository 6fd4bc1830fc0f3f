import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import type { DraggedSize } from '../resizing/resizeGesture.ts';

/** With the view's props alone, the document is read-only. */
export type DocumentViewProps = ElementViewProps & Partial<ElementContainerProps> & { tempSize?: DraggedSize };
