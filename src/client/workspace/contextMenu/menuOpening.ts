import type { ElementLocation } from '#common/elements/elementModel.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isBoardLike, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { containsPoint } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { getRectCenterPoint } from '#common/maths/geometry/rect/rectPointUtils.ts';
import { canReact } from '#common/permissions/permissionUtil.ts';
import { getMeantNode } from '../../canvas/keyboard/stepThroughElements.ts';
import { getCanvasLocationFromClientPoint } from '../../canvas/utils/canvasCoordinates.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { handleSingleSelectElement } from '../../element/selection/elementSelectionActions.ts';
import { getSelectedElementIdSet } from '../../element/selection/selectedElementsSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getRemoteHolderId } from '../../remoteActivity/remoteSelectedElementsSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { isTyping } from '../../utils/keyboard/keyBindings.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getPermissionsAround } from '../rootList/rootListSelector.ts';
import { blockTemplateInteractionSelector } from '../workspaceSelector.ts';
import type { OpenMenu } from './menuContext.ts';

/** The ids of the elements around the target, the innermost first. */
function getElementIdsAround(target: Element | null): string[] {
  const node = target?.closest<HTMLElement>('[data-element-id]');
  return node?.dataset.elementId ? [node.dataset.elementId, ...getElementIdsAround(node.parentElement)] : [];
}

/** Answers whether the click is on the selection, which takes in the clicked element first if it can. */
const selectForMenu =
  (ids: string[]): AppThunk<boolean> =>
  (dispatch, getState) => {
    const state = getState();
    if (ids[0] === getCurrentlyEditingId(state)) return false;
    if (ids.some((id) => getSelectedElementIdSet(state).has(id))) return true;

    const id = ids.find((each) => !isTask(getElements(state).get(each)));
    if (!id || getRemoteHolderId(state, id)) return false;

    const element = getElements(state).get(id);
    const hasEntries =
      isBoardLike(element) || validateElementTypeEditPermission(getPermissionsAround(state, element), element);
    if (hasEntries) dispatch(handleSingleSelectElement(id));
    return hasEntries;
  };

export const BOARD_SURFACES = '.CanvasViewport, .InboxScrollableList, .RootScrollableList';

/** Where the menu of a place puts what it makes or pastes; nowhere if the user may not even comment there. */
export const getMenuLocation =
  (target: Element, position: Point): AppThunk<ElementLocation | undefined> =>
  (dispatch, getState) => {
    const surface = target.closest<HTMLElement>(BOARD_SURFACES);
    if (surface?.dataset.rootListId) return buildListLocation({ listId: surface.dataset.rootListId });

    const listId = getCurrentBoardId(getState());
    if (!surface || !listId || !canReact(getCurrentBoardPermissions(getState()))) return undefined;
    return surface.matches('.InboxScrollableList')
      ? buildListLocation({ listId })
      : dispatch(getCanvasLocationFromClientPoint(position));
  };

function nameMenu(surface: Element) {
  if (!surface.matches('.RootScrollableList')) return { id: 'canvas-menu', className: 'CanvasContextMenuManager' };
  return surface.closest('.SidebarEntry')
    ? { id: 'sidebar-popup-menu', className: 'SidebarPopupContextMenuManager' }
    : { id: 'quick-notes-menu', className: 'QuickNotesContextMenuManager' };
}

/**
 * The menu key means the place of the focus. An edge of the board and the field for input methods lie in a corner of the
 * window, so there the menu opens in the middle of what they stand for. So it does for Firefox, which takes any card on
 * the canvas to lie in the corner.
 */
function getMenuPoint(event: MouseEvent, target: Element, surface: Element) {
  const meant = target.matches('.BoardEdge') ? surface : target;
  const [point, box] = [getClientPoint(event), meant.getBoundingClientRect()];
  const isElsewhere = meant === document.activeElement && !containsPoint(box, point);
  return meant !== event.target || isElsewhere ? getRectCenterPoint(box) : point;
}

/** The menu that a right click or the menu key asks for. Without one the event is left to the browser. */
export const prepareMenu =
  (event: MouseEvent): AppThunk<OpenMenu | undefined> =>
  (dispatch, getState) => {
    const target = getMeantNode(event.target);
    const surface = target instanceof Element && target.closest(BOARD_SURFACES);
    if (!surface || isTyping(event) || blockTemplateInteractionSelector(getState())) return undefined;

    const position = getMenuPoint(event, target, surface);
    const menu = { ...nameMenu(surface), position };
    const ids = getElementIdsAround(target);
    if (ids.length > 0) return dispatch(selectForMenu(ids)) ? { ...menu, kind: 'element' } : undefined;

    const location = dispatch(getMenuLocation(target, position));
    return location && { ...menu, kind: 'canvas', location };
  };
