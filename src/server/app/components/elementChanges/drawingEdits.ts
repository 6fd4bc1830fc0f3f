import { isEqual, partition } from 'es-toolkit';
import {
  frameAnnotation,
  getAnnotationGridSize,
  getAnnotationPaths,
} from '#common/drawings/annotations/annotationContent.ts';
import { getDrawingFallbackColor } from '#common/drawings/drawingColors.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { type DrawingPaths, getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import { turnDrawing } from '#common/drawings/turnDrawing.ts';
import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import { isAnnotation } from '#common/elements/utils/elementTypeUtils.ts';
import { getImageRotation } from '#common/images/imageRotation.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';

type Edit = { changes: ElementContent; location?: ElementLocation };
type SentStrokes = Pick<ElementUpdate, 'touchedStrokeIds' | 'imageRotation'>;

/** The touched strokes as the edit has them, all others as they are stored. Nothing when no other edit has crossed it. */
function mergeStrokes(edited: DrawingPaths, stored: DrawingPaths, touchedIds: ReadonlySet<string>) {
  const [touched, untouched] = partition(edited, ({ id }) => touchedIds.has(id));
  const others = stored.filter(({ id }) => !touchedIds.has(id));
  return isEqual(others, untouched) ? undefined : [...others, ...touched];
}

/** Frames that were turned, or derived from a picture's proportions, differ by a rounding. */
const isSameFrame = (a: Size, b: Size) => Math.abs(a.width - b.width) < 1 && Math.abs(a.height - b.height) < 1;

/** A picture may be turned while somebody draws on it. All strokes are brought to the turn that it will have. */
function mergeInFrame({ changes }: Edit, stored: StoredElement, touchedIds: ReadonlySet<string>, drawnAt?: number) {
  const after = { ...stored, content: changes };
  const storedRotation = getImageRotation(stored);
  const rotation = changes.imageEditorData === undefined ? storedRotation : getImageRotation(after);

  const [sent, held] = [getDrawing(after), getDrawing(stored)];
  const edited = sent && turnDrawing(sent, rotation - (drawnAt ?? rotation));
  const current = held && turnDrawing(held, rotation - storedRotation);
  const frame = edited ?? current;
  if (changes.drawing === undefined && current === held) return undefined;
  if (!frame || (current && !isSameFrame(current, frame))) return undefined;

  const paths = mergeStrokes(readPaths(edited?.paths), readPaths(current?.paths), touchedIds);
  if (paths) return { changes: { ...changes, drawing: createDrawing(paths, frame, getDrawingFallbackColor) } };
  return edited === sent ? undefined : { changes: { ...changes, drawing: edited } };
}

/** An annotation's frame follows its strokes, so they are joined where the board shows them and framed anew. */
function mergeOnBoard({ changes, location }: Edit, stored: StoredElement, touchedIds: ReadonlySet<string>) {
  const edited = { ...stored, content: changes, location };
  const gridSize = getAnnotationGridSize(edited);
  if (!gridSize || !location || location.parentId !== stored.location?.parentId) return undefined;

  const merge = (size: number) =>
    mergeStrokes(getAnnotationPaths(edited, size), getAnnotationPaths(stored, size), touchedIds);
  // Where one of the two was resized, its strokes are the other's only on the grid on which that was drawn.
  const paths = merge(getAnnotationGridSize(stored) ?? gridSize) && merge(gridSize);
  const framed = paths && frameAnnotation(paths, gridSize);
  if (!framed) return undefined;
  return {
    changes: { ...changes, ...framed.content },
    location: { ...location, position: { ...location.position, ...framed.position } },
  };
}

/** Lays an edit over the stored drawing, which others may have changed since the sender last heard of it. */
export function withMergedDrawing<Sent extends Edit & SentStrokes>(edit: Sent, stored: StoredElement): Sent {
  const { touchedStrokeIds, imageRotation } = edit;
  if (!touchedStrokeIds) return edit;
  const touchedIds = new Set(touchedStrokeIds);
  const merged = isAnnotation(stored)
    ? mergeOnBoard(edit, stored, touchedIds)
    : mergeInFrame(edit, stored, touchedIds, imageRotation);
  return { ...edit, ...merged };
}
