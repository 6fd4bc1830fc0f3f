import { isAction } from '#common/actionUtils.ts';
import { getAnnotationGridSize, getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { type DrawingPaths, getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import type { ElementCreateAction, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { StrokesAction } from '../drawing/refusedStrokes.ts';
import type { DrawingTarget, EditOf } from './keepDraft.ts';

/** Only new strokes can still find their place: what the others were before, the refused edit does not say. */
function toEdit(target: DrawingTarget, paths: DrawingPaths, touchedIds = paths.map(({ id }) => id)): EditOf<'drawing'> {
  return { kind: 'drawing', target, paths: paths.filter(({ id }) => touchedIds.includes(id)), before: [], touchedIds };
}

/** What the drawing editor would have kept of a refused edit. */
export function readRefusedStrokes(action: StrokesAction): EditOf<'drawing'> {
  if (isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)) {
    const [{ id: elementId, changes, touchedStrokeIds, imageRotation = 0 }] = action.updates;
    const { paths, width = 0, height = 0 } = getDrawing({ content: changes }) ?? {};
    return toEdit({ elementId, frame: { width, height }, imageRotation }, readPaths(paths), touchedStrokeIds);
  }

  const isNew = isAction<ElementCreateAction>(action, ELEMENT_CREATE);
  const annotation = { location: action.location, content: isNew ? action.content : action.changes };
  const gridSize = getAnnotationGridSize(annotation) ?? 1;
  const paths = getAnnotationPaths(annotation, gridSize);
  return isNew
    ? toEdit({ gridSize }, paths)
    : toEdit({ gridSize, elementId: action.id }, paths, action.touchedStrokeIds);
}
