import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';

/** With the view's props alone, the thread is read-only. */
export type ThreadViewProps = ElementViewProps &
  Partial<ElementContainerProps> & { className?: string; isInPopup?: boolean };
