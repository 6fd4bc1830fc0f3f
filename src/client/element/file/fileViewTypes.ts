import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';

/** With the view's props alone, the file is read-only. */
export type FileViewProps = ElementViewProps & Partial<ElementContainerProps> & { tempSize?: { width?: number } };
