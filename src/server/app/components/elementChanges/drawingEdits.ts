import { isEqual, partition } from 'es-toolkit';
import {
  frameAnnotation,
  getAnnotationGridSize,
  getAnnotationPaths,
} from '#common/drawings/annotations/annotationContent.ts';
import { getDrawingFallbackColor } from '#common/drawings/drawingColors.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { type DrawingPaths, getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import { isAnnotation } from '#common/elements/utils/elementTypeUtils.ts';
import type { StoredElement } from '../elementStore/elementStore.ts';

type Edit = { changes: ElementContent; location?: ElementLocation };

/** The touched strokes as the edit has them, all others as they are stored. Nothing when no other edit has crossed it. */
function mergeStrokes(edited: DrawingPaths, stored: DrawingPaths, touchedIds: ReadonlySet<string>) {
  const [touched, untouched] = partition(edited, ({ id }) => touchedIds.has(id));
  const others = stored.filter(({ id }) => !touchedIds.has(id));
  return isEqual(others, untouched) ? undefined : [...others, ...touched];
}

/** A picture that was turned meanwhile has another frame, in which the strokes would be misplaced. */
function mergeInFrame({ changes }: Edit, stored: StoredElement, touchedIds: ReadonlySet<string>) {
  const [edited, current] = [getDrawing({ ...stored, content: changes }), getDrawing(stored)];
  const frame = edited ?? current;
  if (!frame || (current && (current.width !== frame.width || current.height !== frame.height))) return undefined;

  const paths = mergeStrokes(readPaths(edited?.paths), readPaths(current?.paths), touchedIds);
  return paths && { changes: { ...changes, drawing: createDrawing(paths, frame, getDrawingFallbackColor) } };
}

/** An annotation's frame follows its strokes, so they are joined where the board shows them and framed anew. */
function mergeOnBoard({ changes, location }: Edit, stored: StoredElement, touchedIds: ReadonlySet<string>) {
  const edited = { ...stored, content: changes, location };
  const gridSize = getAnnotationGridSize(edited);
  if (!gridSize || !location || location.parentId !== stored.location?.parentId) return undefined;

  const paths = mergeStrokes(getAnnotationPaths(edited, gridSize), getAnnotationPaths(stored, gridSize), touchedIds);
  const framed = paths && frameAnnotation(paths, gridSize);
  if (!framed) return undefined;
  return {
    changes: { ...changes, ...framed.content },
    location: { ...location, position: { ...location.position, ...framed.position } },
  };
}

/** Lays an edit over the stored drawing, which others may have changed since the sender last heard of it. */
export function withMergedDrawing(edit: Edit, touchedStrokeIds: string[] | undefined, stored: StoredElement): Edit {
  if (!touchedStrokeIds || edit.changes.drawing === undefined) return edit;
  const merge = isAnnotation(stored) ? mergeOnBoard : mergeInFrame;
  return { ...edit, ...merge(edit, stored, new Set(touchedStrokeIds)) };
}
