import type { Size } from '../maths/geometry/geometryTypes.ts';
import { roundDecimal } from '../maths/roundToStep.ts';
import { getDrawingColor } from './drawingColors.ts';
import type { Drawing, DrawingPathRecord, DrawingPaths } from './drawingModel.ts';
import { withoutEmptyPaths } from './pathGeometry.ts';
import { getPathData, isCentreLine } from './strokeOutline.ts';

type GetColor = typeof getDrawingColor;

/** The values are numbers and checked colours, so there is nothing to escape. */
const toAttributes = (values: Record<string, string | number | undefined>) =>
  Object.entries(values)
    .flatMap(([name, value]) => (value === undefined ? [] : `${name}="${value}"`))
    .join(' ');

function getPathMarkup(path: DrawingPathRecord, getColor: GetColor) {
  const color = getColor(path.color);
  const paint = isCentreLine(path)
    ? {
        class: 'stroke-only',
        stroke: color,
        'stroke-width': roundDecimal(path.size, 1),
        fill: 'none',
        'stroke-linecap': 'round',
      }
    : { fill: color };
  return `<path ${toAttributes({ ...paint, d: getPathData(path) })}></path>`;
}

/** The stored form of strokes that count from the corner of the frame. Null when none of them paints anything. */
export function createDrawing(all: DrawingPaths, { width, height }: Size, getColor = getDrawingColor): Drawing | null {
  const paths = withoutEmptyPaths(all);
  if (paths.length === 0) return null;

  const root = toAttributes({ xmlns: 'http://www.w3.org/2000/svg', viewBox: `0 0 ${width} ${height}` });
  const svg = `<svg ${root}>${paths.map((path) => getPathMarkup(path, getColor)).join('')}</svg>`;
  return { paths, svg, width, height };
}
