import type { SVGAttributes } from 'react';

/** One path of a drawing. `shadow` is the colour of a soft shadow under it. */
export type Shape = SVGAttributes<SVGPathElement> & { d: string; shadow?: string };

export type Drawing = {
  /** Without a size the drawing is as wide as its place. */
  width?: number;
  height?: number;
  viewBox?: string;
  /** The colour of all shapes that name none. A style sheet changes it by setting `color` on the icon. */
  ink?: string;
  shapes: Shape[];
};

export type IconSetIndex = Readonly<Record<string, Drawing>>;

/** A side, or width and height, in pixels. */
export type Size = number | [number, number];

type ShapeOptions = Omit<Shape, 'd'>;

export const INK = 'currentColor';
const LINE_WIDTH = 1.5;
const GLYPH_CENTRE = 10;

const getSides = (size: Size): [number, number] => (typeof size === 'number' ? [size, size] : size);

export function drawing(size: Size, ink: string | undefined, ...shapes: Shape[]): Drawing {
  const [width, height] = getSides(size);
  return { width, height, viewBox: `0 0 ${width} ${height}`, ink, shapes };
}

export const line = (d: string, strokeWidth = LINE_WIDTH, options?: ShapeOptions): Shape => ({
  d,
  fill: 'none',
  stroke: INK,
  strokeWidth,
  ...options,
});

/** A filled shape. An outline inside another one cuts a hole. */
export const solid = (d: string, fill = INK, options?: ShapeOptions): Shape => ({ d, fill, ...options });

/** A filled shape with the round corners of a line. */
export const rounded = (d: string, strokeWidth = LINE_WIDTH) => line(d, strokeWidth, { fill: INK });

/** Moves and scales a shape; its lines stay as wide as they are. */
const transformed = (shape: Shape, x: number, y: number, scale: number): Shape => ({
  ...shape,
  transform: `translate(${x} ${y}) scale(${scale}) ${shape.transform ?? ''}`.trim(),
  strokeWidth: shape.strokeWidth && Number(shape.strokeWidth) / scale,
});

/** Puts a shape that is drawn on the 20 px box of the glyphs with its centre at `x`, `y`. */
export const place = (shape: Shape, x: number, y: number, scale = 1) =>
  transformed(shape, x - GLYPH_CENTRE * scale, y - GLYPH_CENTRE * scale, scale);

/** A glyph alone, in the middle of its box. */
export function lineIcon(size: Size, ink: string, glyph: string, scale = 1, strokeWidth = LINE_WIDTH) {
  const [width, height] = getSides(size);
  return drawing(size, ink, place(line(glyph, strokeWidth), width / 2, height / 2, scale));
}

/** The same picture in a box of another size, centred and with lines as wide as before. */
export function resized(source: Drawing, size: Size, scale: number) {
  const [width, height] = getSides(size);
  const x = (width - (source.width ?? width) * scale) / 2;
  const y = (height - (source.height ?? height) * scale) / 2;
  return drawing(size, source.ink, ...source.shapes.map((shape) => transformed(shape, x, y, scale)));
}

/** The new ink, and for each other colour that changes the one that takes its place. */
export type Repaint = { ink?: string } & Record<string, string>;

export function repainted(source: Drawing, paints: Repaint): Drawing {
  const swap = (colour?: string) => colour && (paints[colour] ?? colour);
  return {
    ...source,
    ink: paints.ink ?? source.ink,
    shapes: source.shapes.map((shape) => ({
      ...shape,
      fill: swap(shape.fill),
      stroke: swap(shape.stroke),
      shadow: swap(shape.shadow),
    })),
  };
}

/** The named drawings of a set, all repainted alike. */
export const repaintedFrom = <Name extends string>(
  set: Record<Name, Drawing>,
  paints: Repaint,
  names: NoInfer<Name>[],
): IconSetIndex => Object.fromEntries(names.map((name) => [name, repainted(set[name], paints)]));
