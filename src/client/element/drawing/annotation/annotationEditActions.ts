/*
 * Writes the strokes of the annotation editor to the board, and replays such writes on undo and
 * redo. A save creates annotations, updates the edited one, or moves it to the trash when no
 * strokes are left. For the replay, a function is put into the shared `annotationReplay.current`
 * when this module loads; it lays the strokes of one step over whatever is stored by then, shifted
 * or scaled to fit. Conversion to a sketch changes the type of the same element.
 */
import { compact, minBy } from 'es-toolkit';
import type { RootState } from '#client/reducers/index.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getElementPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { annotationReplay } from '#client/utils/undoRedo/drawingReplay.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { SKETCH_BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import {
  convertAnnotationDataToSketchData,
  frameAnnotation,
  getAnnotationGridSize,
  getAnnotationPaths,
} from '#common/drawings/annotations/annotationContent.ts';
import { type DrawingPathRecord, type DrawingPaths, getDrawing } from '#common/drawings/drawingModel.ts';
import { groupPaths, placePath } from '#common/drawings/pathGeometry.ts';
import { SKETCH_DEFAULT_WIDTH } from '#common/drawings/sketches/sketchConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getLocation, getParentId, getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation } from '#common/elements/utils/elementTypeUtils.ts';
import { getPoint, getVectorMagnitude } from '#common/maths/geometry/point.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { createElements } from '../../actions/elementCreateActions.ts';
import { reserveElementIds } from '../../actions/elementIdActions.ts';
import { atomicMoveAndUpdate } from '../../actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../../actions/elementTrashActions.ts';
import { setElementType } from '../../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';
import { isSameStroke, replaceUnchanged } from '../drawingEditor/rebasePaths.ts';

/**
 * `gridSize` is the number of stroke units in one grid unit. Without `elementId`, a save makes new
 * annotations.
 */
type AnnotationTarget = { boardId: string; elementId?: string; gridSize: number };

/** The edited annotation. Nothing once somebody has taken it off the board or made something else of it. */
export function editedAnnotationElementSelector(state: RootState, { boardId, elementId }: AnnotationTarget) {
  const element = getElementByIdSelector(state, { elementId });
  return isAnnotation(element) && isElementOnCanvas(element) && getParentId(element) === boardId ? element : undefined;
}

const createGroupedAnnotationElementDefinitions = (paths: DrawingPaths, { boardId, gridSize }: AnnotationTarget) =>
  groupPaths(paths, gridSize).flatMap((group) => {
    const { position, content } = frameAnnotation(group, gridSize) ?? {};
    // A group that yields no frame becomes an empty array, which `flatMap` drops.
    return content ? { location: { parentId: boardId, section: BoardSection.CANVAS, position }, content } : [];
  });

const createAnnotations =
  (paths: DrawingPaths, target: AnnotationTarget): AppThunk =>
  (dispatch) => {
    const definitions = createGroupedAnnotationElementDefinitions(paths, target);
    if (definitions.length === 0) return;

    // One id is reserved for each definition, and the index below picks it.
    const getId = dispatch(reserveElementIds(definitions.length));
    const elements = definitions.map((definition, index) => ({
      ...definition,
      id: getId(index),
      elementType: ElementType.ANNOTATION_TYPE,
    }));
    dispatch(createElements({ elements, markAsFetched: true }));
  };

/** Saves in one undo step. Each group of new strokes makes an annotation; an edited one stays one, however wide. */
export const saveAnnotationPaths =
  (paths: DrawingPaths, target: AnnotationTarget, touchedStrokeIds?: string[]): AppThunk =>
  (dispatch, getState) => {
    const { boardId, elementId, gridSize } = target;
    const edited = editedAnnotationElementSelector(getState(), target);
    // If somebody has removed or converted the annotation meanwhile, its strokes are saved as new
    // annotations rather than lost.
    if (!edited || !elementId) return dispatch(createAnnotations(paths, target));

    const framed = frameAnnotation(paths, gridSize);
    if (!framed) return dispatch(moveElementsToTrash({ currentBoardId: boardId, elementId }));

    // Spread over the old position, so that fields which the frame does not set are kept.
    const position = { ...getPosition(edited), ...framed.position };
    const location = { parentId: boardId, section: BoardSection.CANVAS, position };
    // Location and content go in one action, since together they place the strokes on the board:
    // one without the other would show them shifted.
    dispatch(atomicMoveAndUpdate({ id: elementId, location, changes: framed.content, touchedStrokeIds }));
  };

/** Lays the touched strokes, as they were in `target`, over the stored ones. Nothing where those are drawn on another scale. */
function replayStrokes(stored: DrawingPaths, left: DrawingPaths, target: DrawingPaths, touchedIds: string[]) {
  const find = (id: string) => stored.find((path) => path.id === id);
  // Somebody may have moved the whole annotation since. The strokes that the step has not touched tell how far.
  const others = left.filter(({ id }) => !touchedIds.includes(id) && find(id));
  // Compares first points: a stroke that was left at x 10 and is now found at 80 gives a shift of
  // 70.
  const toShift = ({ id, points: [[x, y]] }: DrawingPathRecord) => {
    const [nowX, nowY] = find(id)?.points[0] ?? [x, y];
    return getPoint(nowX - x, nowY - y);
  };
  // The smallest shift wins, so a stroke that somebody has moved by itself does not drag the rest
  // along while another still stands where it was. Without other strokes there is nothing to
  // measure by, and the shift is zero.
  const shift = minBy(others.map(toShift), getVectorMagnitude) ?? getPoint(0, 0);
  const place = (paths: DrawingPaths) => paths.map((path) => placePath(path, shift));
  // At least one untouched stroke must match its stored self once shifted. In an enlarged
  // annotation the lengths differ too, so none does, and undefined lets the caller try another
  // grid size.
  if (others.length > 0 && !place(others).some((path) => isSameStroke(find(path.id), path))) return undefined;
  return replaceUnchanged(stored, place(left), place(target), touchedIds);
}

// `left` holds the strokes as the step left them, and `action` those to go back to. The answer is
// `action` rebuilt for the element as it is now, or undefined when that is no annotation on the
// canvas or no grid size fits.
annotationReplay.current = (element, action, left) => {
  const [location, ownGridSize] = [getLocation(element), getAnnotationGridSize({ content: left.changes })];
  if (!ownGridSize || !location || !isAnnotation(element) || !isElementOnCanvas(element)) return undefined;

  // Both are read at the step's own grid size, whatever has become of the element since.
  const [leftPaths, targetPaths] = [left, action].map(({ location, changes }) =>
    getAnnotationPaths({ location, content: changes }, ownGridSize),
  );
  // Of a resized annotation, the strokes are as they were only on the grid that it seems to be drawn on now.
  for (const gridSize of compact([ownGridSize, getAnnotationGridSize(element)])) {
    // With the width doubled, a stroke from 10 reads as 20 at a grid size of 10, but as 10 again
    // at 5, where it matches the step.
    const stored = getAnnotationPaths(element, gridSize);
    const replayed = replayStrokes(stored, leftPaths, targetPaths, action.touchedStrokeIds ?? []);
    const framed = replayed && frameAnnotation(replayed.paths, gridSize);
    // Strokes that do not match and a result without a frame both go on to the next size, and
    // after the last the answer is undefined.
    if (!framed) continue;
    const position = { ...location.position, ...framed.position };
    const changes = { ...action.changes, ...framed.content };
    // The replayed step starts from the present location, and names the strokes that it did
    // replay.
    return { ...action, from: location, location: { ...location, position }, changes, touchedStrokeIds: replayed.ids };
  }
};

/** Makes a sketch of an annotation. The right to comment is enough for the one, but not for the other. */
export const convertToSketch =
  ({ elementId }: { elementId: string }): AppThunk =>
  (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), { elementId });
    const source = getDrawing(element);
    // An element of another kind or without a drawing is left as it is.
    if (!source || !isAnnotation(element) || !canWrite(getElementPermissions(getState(), { elementId }))) return;

    const changes = {
      transparent: { enabled: false },
      background: { color: SKETCH_BACKGROUND_COLORS.WHITE.name },
      width: SKETCH_DEFAULT_WIDTH,
      drawing: convertAnnotationDataToSketchData(source),
    };
    // The type changes together with the converted drawing, so that no sketch is left holding an
    // annotation's data.
    dispatch(setElementType({ id: elementId, elementType: ElementType.SKETCH_TYPE, changes }));
  };
