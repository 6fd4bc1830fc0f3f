import { chunk, partition } from 'es-toolkit';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { getBranchElements, getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { toDuplicateContent } from '#common/elements/utils/elementCopyUtils.ts';
import { isElementOnCanvas, isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { sortBy2dPosition } from '#common/elements/utils/elementSortUtils.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { getConnectingElementIds } from '#common/lines/elementConnectionsUtils.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { revealOnceDrawn } from '../../canvas/scroll/revealOnCanvas.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { hasContentsToDuplicate } from '../../element/actions/elementCopyActions.ts';
import {
  createElements,
  type IdentifiedElement,
  withOriginalsFirst,
} from '../../element/actions/elementCreateActions.ts';
import { reserveElementIds } from '../../element/actions/elementIdActions.ts';
import { moveElements, resolveLocations } from '../../element/actions/elementMoveActions.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { duplicateContents, showDuplicationFailure } from '../../element/duplicate/elementDuplicateService.ts';
import { bringInElements } from '../../element/elementWhereabouts.ts';
import { getEdgesAtDescendants, reserveJoinedDescendants, toCopyIds } from '../../element/line/copiedLines.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';
import { beforeStep } from '../../utils/undoRedo/comingSteps.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { getFocusPermissions } from '../rootList/rootListSelector.ts';
import { type ClipboardElement, clipboardPasted } from './clipboardActions.ts';
import { MOVED_CUT, PENDING_CUT_KEY } from './clipboardConstants.ts';
import { getClipboardCutIds, getClipboardPasteCount, getClipboardSave } from './clipboardSelectors.ts';
import { getPasteLocations } from './pastePlacement.ts';

type Placed = ClipboardElement & { location: ElementLocation };

/** A line can only join what comes with it or stands on this canvas; a cut board cannot be put inside itself. */
function getPastable(state: RootState, elements: readonly ClipboardElement[]) {
  const boardId = getCurrentBoardId(state);
  const stored = getElements(state);
  const ids = new Set(elements.map(({ id }) => id));
  const isAtHand = (id: string) =>
    [id, ...getElementPathIds(stored, id)].some((each) => ids.has(each)) ||
    getParentId(getBranchElements(stored, id).find(isElementOnCanvas)) === boardId;
  const permissions = getFocusPermissions(state);
  const surroundingCutIds = getClipboardCutIds(state).intersect(getElementPathIds(stored, boardId));

  return elements.filter(
    (element) =>
      validateElementTypeEditPermission(permissions, element) &&
      getConnectingElementIds([element]).every(isAtHand) &&
      !surroundingCutIds.has(element.id),
  );
}

/** More elements than this at once would hold up the window. */
const PORTION_SIZE = 200;

/** Creates elements in portions, between which the window can answer. Returns a promise if there are several. */
const createInPortions =
  (elements: IdentifiedElement[], transactionId: number): AppThunk<Promise<void> | undefined> =>
  (dispatch) => {
    const [first, ...later] = chunk(withOriginalsFirst(elements), PORTION_SIZE);
    const create = (portion: IdentifiedElement[]) => dispatch(createElements({ elements: portion, transactionId }));
    create(first);
    if (later.length === 0) return undefined;

    return (async () => {
      for (const portion of later) {
        await delay(0);
        unlessRefused(() => create(portion));
      }
    })();
  };

/** Copies get the content as it was saved; what lies inside a board or a list is copied as it is now. */
const createCopies =
  (originals: Placed[], transactionId: number, onCreated: (ids: string[]) => void): AppThunk =>
  (dispatch, getState) => {
    if (originals.length === 0) return onCreated([]);

    const getNewId = dispatch(reserveElementIds(originals.length));
    const copyIds = new Map(originals.map(({ id }, order) => [id, getNewId(order)]));
    const descendants = dispatch(reserveJoinedDescendants(originals));
    const descendantIds = toCopyIds(descendants);
    const elements = originals.map(({ id, elementType, location, content = {} }, order) => ({
      id: getNewId(order),
      elementType,
      location,
      content: {
        ...toDuplicateContent(content, copyIds),
        ...getEdgesAtDescendants(getElements(getState()), id, descendantIds),
      },
    }));
    const containers = originals
      .map(({ id, elementType, location }, order) => ({
        originalElementId: id,
        elementType,
        newElementId: getNewId(order),
        newElementLocation: location,
        descendants: descendants.get(id),
      }))
      .filter(hasContentsToDuplicate);

    function finish() {
      if (containers.length > 0)
        dispatch(duplicateContents(containers)).catch((error) => dispatch(showDuplicationFailure(error)));
      onCreated(elements.map(({ id }) => id));
    }
    // Their order decides on their places, which are therefore settled before it changes.
    const creation = dispatch(createInPortions(dispatch(resolveLocations(elements)), transactionId));
    if (creation) void creation.then(finish);
    else finish();
  };

/** The right to the board on which an element was cut may have ended since. */
function isMovable(state: RootState, id: string) {
  const element = getElements(state).get(id);
  const permissions = getElementPermissions(state, { elementId: getParentId(element) });
  return element !== undefined && validateElementTypeEditPermission(permissions, element);
}

/** From the top, as they stood on a canvas, and without the lines between them. */
const toListOrder = (elements: readonly ClipboardElement[]) =>
  elements.filter((element) => !isLine(element)).sort(sortBy2dPosition);

type PasteOptions = { location?: ElementLocation };

/** Cut elements are moved if they still can be, all others copied. */
const pasteSaved =
  ({ location }: PasteOptions): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const save = getClipboardSave(state);
    const elements = getPastable(state, save?.elements ?? []);
    if (!save || elements.length === 0) return;

    const steps = getClipboardPasteCount(state) + 1;
    const locations = dispatch(getPasteLocations({ elements, savedRect: save.elementsBoundingRect, steps, location }));
    if (locations.length === 0) return;

    const inOrder = isLocationOnCanvas(locations[0]) ? elements : toListOrder(elements);
    const placed = inOrder.map((element, order) => ({ ...element, location: locations[order] }));
    const [cut, copied] = partition(placed, ({ id }) => getClipboardCutIds(state).has(id) && isMovable(state, id));

    const transactionId = getGestureTransactionId(state);
    dispatch(moveElements({ moves: cut.map(({ id, location }) => ({ id, location })), transactionId }));
    function select(copyIds: string[]) {
      const ids = [...cut.map(({ id }) => id), ...copyIds];
      dispatch(selectOnlyElements({ ids, transactionId }));
      dispatch(revealOnceDrawn(ids));
    }
    dispatch(clipboardPasted(steps));
    trySetLocalStorageItem(PENDING_CUT_KEY, cut.length > 0 ? MOVED_CUT : '');
    dispatch(createCopies(copied, transactionId, select));
  };

/**
 * Pastes what the store has saved, in one undo step, and selects it. What was cut, and the lines with what they join,
 * may lie on a board that has left the store since, or that was never open in this tab.
 */
export const pasteElements =
  (options: PasteOptions = {}): AppThunk =>
  (dispatch, getState) => {
    const { elements = [] } = getClipboardSave(getState()) ?? {};
    const lines = elements.filter((element) => getConnectingElementIds([element]).length > 0);
    const joinedIds = [...lines.map(({ id }) => id), ...getConnectingElementIds(lines)];
    const missingIds = joinedIds.filter((id) => !getElements(getState()).has(id));
    const boardIds = elements.map(({ location }) => location?.parentId);
    const search = dispatch(bringInElements([...getClipboardCutIds(getState()), ...missingIds], boardIds));
    if (!search) return dispatch(pasteSaved(options));

    const boardId = getCurrentBoardId(getState());
    // Nobody has pasted it on a board that was opened since. The clipboard still has it.
    const paste = () => getCurrentBoardId(getState()) === boardId && dispatch(pasteSaved(options));
    void beforeStep(search.then(() => unlessRefused(paste)));
  };
