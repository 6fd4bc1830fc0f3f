import type { MaybeElement } from '../../elements/elementModel.ts';
import { getWidth, getXPosition, getYPosition } from '../../elements/utils/elementPropertyUtils.ts';
import { getPoint } from '../../maths/geometry/point.ts';
import { roundDecimal } from '../../maths/roundToStep.ts';
import { getDrawingFallbackColor } from '../drawingColors.ts';
import { createDrawing } from '../drawingContent.ts';
import { type Drawing, type DrawingPaths, getDrawing, readPaths } from '../drawingModel.ts';
import { getPathsBoundingRect, placePath, withoutEmptyPaths } from '../pathGeometry.ts';
import { SKETCH_DEFAULT_ASPECT_RATIO } from '../sketches/sketchConstants.ts';

// On the board, strokes count in pixels of the board's plane: unlike the canvas, it never shifts under an open editor.

/** An element is narrower than its grid units by so many pixels. */
const ELEMENT_INSET = 2;
const SKETCH_PADDING_PERCENTAGE = 0.05;

function getDrawingGridAlignedBoundingRect(paths: DrawingPaths, gridSize: number) {
  const { left, top, right, bottom } = getPathsBoundingRect(paths);
  const [x, y] = [left, top].map((edge) => Math.floor(edge / gridSize) * gridSize);
  const [endX, endY] = [right, bottom].map((edge) => Math.ceil(edge / gridSize) * gridSize);
  return { x, y, width: endX - x, height: endY - y };
}

/** The place and the content of the annotation that holds these strokes, framed by the nearest grid lines. */
export function frameAnnotation(all: DrawingPaths, gridSize: number) {
  const paths = withoutEmptyPaths(all);
  const frame = getDrawingGridAlignedBoundingRect(paths, gridSize);
  const placed = paths.map((path) => placePath(path, getPoint(-frame.x, -frame.y)));
  const drawing = createDrawing(placed, frame);
  return (
    drawing && {
      position: getPoint(frame.x / gridSize, frame.y / gridSize),
      content: { width: (frame.width + ELEMENT_INSET) / gridSize, drawing },
    }
  );
}

/** The grid size at which an annotation shows its strokes unscaled: that of its framing, unless it was resized. */
export function getAnnotationGridSize(element: MaybeElement) {
  const [drawing, width] = [getDrawing(element), getWidth(element)];
  const gridSize = drawing && width ? roundDecimal((drawing.width + ELEMENT_INSET) / width, 3) : 0;
  return gridSize > 0 ? gridSize : undefined;
}

/** An annotation's strokes where the board shows them. */
export function getAnnotationPaths(element: MaybeElement, gridSize: number): DrawingPaths {
  const drawing = getDrawing(element);
  const width = getWidth(element);
  if (!drawing) return [];

  const offset = getPoint((getXPosition(element) ?? 0) * gridSize, (getYPosition(element) ?? 0) * gridSize);
  const scale = width ? (width * gridSize - ELEMENT_INSET) / drawing.width : 1;
  return readPaths(drawing.paths).map((path) => placePath(path, offset, scale));
}

/** Centres the strokes, with a margin, in a frame of a sketch's proportions. */
export function convertAnnotationDataToSketchData({ paths, width, height }: Drawing) {
  const margin = SKETCH_PADDING_PERCENTAGE * Math.max(width, height);
  const [paddedWidth, paddedHeight] = [width + 2 * margin, height + 2 * margin];
  const frameWidth = Math.max(paddedWidth, paddedHeight * SKETCH_DEFAULT_ASPECT_RATIO);
  const frame = { width: frameWidth, height: Math.round(frameWidth / SKETCH_DEFAULT_ASPECT_RATIO) };

  const offset = getPoint(
    Math.round((frame.width - paddedWidth) / 2) + margin,
    Math.round((frame.height - paddedHeight) / 2) + margin,
  );
  const centred = readPaths(paths).map((path) => placePath(path, offset));
  return createDrawing(centred, frame, getDrawingFallbackColor);
}
