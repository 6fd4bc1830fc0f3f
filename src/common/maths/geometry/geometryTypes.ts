export type Point = { x: number; y: number };
export type Size = { width: number; height: number };
export type Margins = { top: number; right: number; bottom: number; left: number };
export type Rect = Point & Margins & Size;
export type LineSegment = { start: Point; end: Point };

/** Some of the fields of a point or a rectangle: a plain record, a persistent map or a layout box. */
export type Shape = object | null | undefined;
