import { BoardSection } from '#common/boards/boardConstants.ts';
import { SKETCH_BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import { convertAnnotationDataToSketchData, frameAnnotation } from '#common/drawings/annotations/annotationContent.ts';
import { type DrawingPaths, getDrawing } from '#common/drawings/drawingModel.ts';
import { groupPaths } from '#common/drawings/pathGeometry.ts';
import { SKETCH_DEFAULT_WIDTH } from '#common/drawings/sketches/sketchConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId, getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation } from '#common/elements/utils/elementTypeUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import type { RootState } from '../../../reducers/index.ts';
import type { AppThunk } from '../../../store/storeTypes.ts';
import { getElementPermissions } from '../../../utils/permissions/permissionsSelector.ts';
import { createElements } from '../../actions/elementCreateActions.ts';
import { reserveElementIds } from '../../actions/elementIdActions.ts';
import { atomicMoveAndUpdate } from '../../actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../../actions/elementTrashActions.ts';
import { setElementType } from '../../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';

type AnnotationTarget = { boardId: string; elementId?: string; gridSize: number };

/** The edited annotation. Nothing once somebody has taken it off the board or made something else of it. */
export function editedAnnotationElementSelector(state: RootState, { boardId, elementId }: AnnotationTarget) {
  const element = getElementByIdSelector(state, { elementId });
  return isAnnotation(element) && isElementOnCanvas(element) && getParentId(element) === boardId ? element : undefined;
}

const createGroupedAnnotationElementDefinitions = (paths: DrawingPaths, { boardId, gridSize }: AnnotationTarget) =>
  groupPaths(paths, gridSize).flatMap((group) => {
    const { position, content } = frameAnnotation(group, gridSize) ?? {};
    return content ? { location: { parentId: boardId, section: BoardSection.CANVAS, position }, content } : [];
  });

const createAnnotations =
  (paths: DrawingPaths, target: AnnotationTarget): AppThunk =>
  (dispatch) => {
    const definitions = createGroupedAnnotationElementDefinitions(paths, target);
    if (definitions.length === 0) return;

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
    if (!edited || !elementId) return dispatch(createAnnotations(paths, target));

    const framed = frameAnnotation(paths, gridSize);
    if (!framed) return dispatch(moveElementsToTrash({ currentBoardId: boardId, elementId }));

    const position = { ...getPosition(edited), ...framed.position };
    const location = { parentId: boardId, section: BoardSection.CANVAS, position };
    dispatch(atomicMoveAndUpdate({ id: elementId, location, changes: framed.content, touchedStrokeIds }));
  };

/** Makes a sketch of an annotation. The right to comment is enough for the one, but not for the other. */
export const convertToSketch =
  ({ elementId }: { elementId: string }): AppThunk =>
  (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), { elementId });
    const source = getDrawing(element);
    if (!source || !isAnnotation(element) || !canWrite(getElementPermissions(getState(), { elementId }))) return;

    const changes = {
      transparent: { enabled: false },
      background: { color: SKETCH_BACKGROUND_COLORS.WHITE.name },
      width: SKETCH_DEFAULT_WIDTH,
      drawing: convertAnnotationDataToSketchData(source),
    };
    dispatch(setElementType({ id: elementId, elementType: ElementType.SKETCH_TYPE, changes }));
  };
