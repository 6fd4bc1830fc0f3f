import { pick } from 'es-toolkit';
import {
  DUPLICATE_ELEMENTS_ROUTE,
  type DuplicateElementsRequest,
  ELEMENTS_REQUEST_TIMEOUT,
} from '#common/api/elementsApi.ts';
import { ELEMENT_CACHE_ROUTE } from '#common/api/templatesApi.ts';
import type { ElementContent, ElementLocation, MaybeElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getCanvasOrigin, getContent, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, getPoint } from '#common/maths/geometry/point.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { sendFeatureEvent } from '../analytics/analyticsGateway.ts';
import { scrollPlaneTo } from '../canvas/scroll/scrollPlaneTo.ts';
import { visibleBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { createNewElement } from '../element/actions/elementCreateActions.ts';
import { getNewElementId } from '../element/actions/elementIdActions.ts';
import { updateElement } from '../element/actions/elementUpdateActions.ts';
import { fetchBoard } from '../element/board/boardService.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { getGridSize } from '../utils/grid/gridSizeSelector.ts';
import { getPermissionTokens } from '../utils/permissions/permissionsSelector.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import { http } from '../utils/services/http/http.ts';
import { waitForEditsSaved } from '../utils/socket/saveCheck.ts';
import { noteDoneWithoutStep } from '../utils/undoRedo/undoRedoActions.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID, UndoNotice } from '../utils/undoRedo/undoRedoConstants.ts';
import { showUndoNotice } from '../utils/undoRedo/undoRedoStackActions.ts';
import { getNewTransactionId } from '../utils/undoRedo/undoRedoTransactionManager.ts';
import { onboardingStepPassed } from '../workspace/onboarding/onboardingActions.ts';
import { TEMPLATE_PICKER_STEP } from '../workspace/onboarding/onboardingConstants.ts';

const SAVE_TIME_LIMIT = 15 * SECOND;

const setTemplateFlags =
  (id: string, changes: ElementContent): AppThunk =>
  (dispatch) => {
    dispatch(updateElement({ id, changes }));
    if (changes.isTemplate) sendFeatureEvent('Converted board into custom template', 'TEMPLATE_CUSTOM');
    // The flags are saved like any edit, whatever becomes of this request.
    http({ url: ELEMENT_CACHE_ROUTE, method: METHODS.DELETE }).catch(ignoreFetchFailure);
  };

export const convertBoardToTemplate =
  (boardId: string): AppThunk =>
  (dispatch) => {
    dispatch(setTemplateFlags(boardId, { isTemplate: true }));
    dispatch(showUndoNotice('It is a template now: new boards offer it under “Start from a template”'));
  };

export const revertTemplateToBoard = (boardId: string) =>
  setTemplateFlags(boardId, { isTemplate: false, templateLink: null, templateExampleLink: null });

export const fetchTemplateBoard = (boardId: string) =>
  fetchBoard({ boardId, loadAncestors: false, addLoadedBoardSummaries: false });

/** An origin so far out that the board can be scrolled to where the preview stood. */
function getOriginForPreview(template: MaybeElement, previewPlace: Point, gridSize: number) {
  const origin = asPoint(getCanvasOrigin(template) ?? {});
  const getFurther = (axis: keyof Point) => Math.min(origin[axis], Math.floor(-previewPlace[axis] / gridSize) || 0);
  return getPoint(getFurther('x'), getFurther('y'));
}

/** Fills a board that exists already. `previewPlace` is where in the viewport the preview has its zero point. */
export const copyTemplateBoardContents =
  (templateBoardId: string, boardId: string, previewPlace: Point): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(fetchTemplateBoard(templateBoardId));
    const elements = getElements(getState());
    const newElementLocation = getLocation(elements.get(boardId));
    if (!newElementLocation) throw new Error('A template needs a board that stands on another.');

    const template = elements.get(templateBoardId);
    const changes = {
      ...pick(getContent(template) ?? {}, ['background']),
      canvasOrigin: getOriginForPreview(template, previewPlace, getGridSize(getState())),
    };
    dispatch(updateElement({ id: boardId, changes, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID, silent: true }));

    if (!(await dispatch(waitForEditsSaved(SAVE_TIME_LIMIT)))) throw new Error('The board has not been saved yet.');

    const copy = { originalElementId: templateBoardId, newElementId: boardId, newElementLocation };
    const data: DuplicateElementsRequest = {
      elements: [{ ...copy, elementType: ElementType.BOARD_TYPE }],
      tokens: getPermissionTokens(getState()).toArray(),
    };
    await http({ url: DUPLICATE_ELEMENTS_ROUTE, method: METHODS.POST, data, timeout: ELEMENTS_REQUEST_TIMEOUT });
    dispatch(noteDoneWithoutStep(UndoNotice.TEMPLATE));
    dispatch(scrollPlaneTo(previewPlace));
    dispatch(visibleBoardIdSet({ boardId: null }));
    dispatch(onboardingStepPassed(TEMPLATE_PICKER_STEP));
  };

/** A parent that every signed-in user can read, with a board of examples and its empty twin, in one undo step. */
export const createPublicTemplate =
  (location: ElementLocation): AppThunk =>
  (dispatch) => {
    const transactionId = getNewTransactionId();
    const [templateExampleLink, templateLink] = [dispatch(getNewElementId()), dispatch(getNewElementId())];
    const createBoard = (place: ElementLocation, content: ElementContent, id?: string) =>
      dispatch(createNewElement({ id, elementType: ElementType.BOARD_TYPE, location: place, content, transactionId }));

    const parentId = createBoard(location, {
      title: 'New Public Template',
      isPublicTemplate: true,
      templateExampleLink,
      templateLink,
    });
    const at = (x: number): ElementLocation => ({ parentId, section: 'CANVAS', position: { x, y: 5 } });
    const twin = { isTemplate: true, isPublicTemplateChild: true };
    createBoard(at(6), { ...twin, title: 'Example', templateLink }, templateExampleLink);
    createBoard(at(18), { ...twin, title: 'Empty', templateExampleLink }, templateLink);
  };
