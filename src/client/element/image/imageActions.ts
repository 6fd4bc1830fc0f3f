import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getCaption,
  getContentField,
  getElementId,
  getImage,
  getLocation,
  getMedia,
  getShowCaption,
  getWidth,
  isLocked,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { LINE_EDGES } from '#common/lines/lineConstants.ts';
import { getLineEdge } from '#common/lines/linePropertyUtils.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { DRAG_PREVIEW_ID } from '../../utils/dnd/draggingConstants.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { atomicMoveAndUpdate } from '../actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../actions/elementTrashActions.ts';
import { updateElement, updateMultipleElements } from '../actions/elementUpdateActions.ts';
import { uploadOnceLoaded } from '../attachments/loadForFiles.ts';
import { setElementLocalData } from '../local/elementLocalDataActions.ts';
import { getElementLocalData } from '../local/elementLocalDataSelector.ts';
import { getCurrentBoardCanvasElements } from '../selectors/currentBoardSelector.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';

/** The changes for a new picture. The crop belongs to the old one and goes; the frame stays. */
const getReplacementChanges = (target: ElementLike, uploadFilename: unknown) =>
  isImage(target) ? { originalImage: null, imageEditorData: null, uploadFilename } : {};

export const replaceImageByFile =
  (target: ElementLike, file: File): AppThunk<Promise<void>> =>
  (dispatch) =>
    dispatch(
      uploadOnceLoaded(file, ({ uploadElementImage }) =>
        dispatch(
          uploadElementImage(getElementId(target) ?? '', file, { changes: getReplacementChanges(target, file.name) }),
        ),
      ),
    );

/** Leads the lines of one element to the other. One between the two stays: it would join an element to itself. */
const switchConnectedLines =
  (fromId: string, toId: string, transactionId: number): AppThunk =>
  (dispatch, getState) => {
    const updates = getCurrentBoardCanvasElements(getState())
      .filter((line) => isLine(line) && LINE_EDGES.every((edge) => getLineEdge(line, edge).elementId !== toId))
      .flatMap((line) =>
        LINE_EDGES.filter((edge) => getLineEdge(line, edge).elementId === fromId).map((edge) => ({
          id: getElementId(line) ?? '',
          changes: { [edge]: { ...getLineEdge(line, edge), elementId: toId } },
        })),
      );
    if (updates.length > 0) dispatch(updateMultipleElements({ updates, transactionId }));
  };

/** The caption after a replacement. A dropped image keeps one that says something, and else takes over the other's. */
function getReplacementCaption({ droppedElement, element }: { droppedElement: ElementLike; element: ElementLike }) {
  if (getShowCaption(droppedElement) && doesEditorJsonHaveText(getCaption(droppedElement))) return {};
  return { caption: getCaption(element) ?? null, showCaption: Boolean(getShowCaption(element)) };
}

const takePlaceOf =
  (target: ElementLike, dropped: ElementLike, transactionId: number): AppThunk =>
  (dispatch) => {
    const location = getLocation(target);
    if (!location) return;

    const changes = {
      width: getWidth(target) ?? null,
      media: getMedia(target) ?? null,
      locked: isLocked(target),
      ...getReplacementCaption({ droppedElement: dropped, element: target }),
    };
    dispatch(atomicMoveAndUpdate({ id: getElementId(dropped) ?? '', location, changes, transactionId }));
    if (isLocked(target)) {
      dispatch(updateElement({ id: getElementId(target) ?? '', changes: { locked: false }, transactionId }));
    }
  };

/** An image takes the place of an image; to a link or a file it gives its picture. What is left over is trashed. */
export const replaceImageByElement =
  (target: ElementLike, dropped: ElementLike): AppThunk =>
  (dispatch, getState) => {
    const [targetId = '', droppedId = ''] = [getElementId(target), getElementId(dropped)];
    const transactionId = getNewTransactionId();
    const isNew = droppedId === DRAG_PREVIEW_ID;
    const isSwap = isImage(target) && !isNew;

    if (isSwap) {
      if (!getImage(dropped)) dispatch(setElementLocalData({ id: droppedId, data: { replacedId: targetId } }));
      dispatch(takePlaceOf(target, dropped, transactionId));
    } else {
      const changes = {
        ...getReplacementChanges(target, getContentField(dropped, 'uploadFilename') ?? null),
        image: getImage(dropped),
        uploadId: null,
      };
      dispatch(updateElement({ id: targetId, changes, transactionId }));
    }
    if (isNew) return;

    const [keptId, trashedId] = isSwap ? [droppedId, targetId] : [targetId, droppedId];
    const currentBoardId = getCurrentBoardId(getState()) ?? '';
    dispatch(switchConnectedLines(trashedId, keptId, transactionId));
    // The dropped element is trashed later: source and target of the drag must outlive the drop.
    setTimeout(() => dispatch(moveElementsToTrash({ elementId: trashedId, currentBoardId, transactionId })));
  };

/** For an image whose picture never came: the one that it replaced comes back, unless it is back already. */
export const restoreReplacedImage =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const [state, transactionId] = [getState(), IGNORE_UNDO_REDO_TRANSACTION_ID];
    const replacedId = getElementLocalData(state, { elementId: id })?.get('replacedId') ?? '';
    const [image, replaced] = [id, replacedId].map((elementId) => getElementByIdSelector(state, { elementId }));
    if (!image || !replaced || !isLocationInTrash(getLocation(replaced))) return;

    dispatch(takePlaceOf(image, replaced, transactionId));
    dispatch(switchConnectedLines(id, replacedId, transactionId));
  };
