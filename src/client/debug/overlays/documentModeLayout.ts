import type { Point } from '#common/maths/geometry/geometryTypes.ts';

export type Bounds = { top: number; left: number; right: number; bottom: number };
export type ReadingLine = { start: Point; end: Point };

type Level<Child> = { children?: Child[]; readingData?: ReadingLine[] };

export type LayoutColumn = Level<{ cluster: { id: string; bounds: Bounds } }> & { cluster: { bounds: Bounds } };

/** A board in reading order, in grid units: clusters hold columns, and columns hold elements. */
export type DocumentModeLayout = { order?: string[]; details?: Level<Level<LayoutColumn>> };
