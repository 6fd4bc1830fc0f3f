export type Point = { x: number; y: number };
export type Margins = { top: number; right: number; bottom: number; left: number };
export type Rect = Point & Margins & { width: number; height: number };
