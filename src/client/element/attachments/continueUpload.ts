import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getElementType, getFile, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { readKeptFile } from '../../offline/unsaved/unsavedFiles.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import type { KeptDraft, UploadEdit } from '../drafts/keepDraft.ts';
import { bringInElements } from '../elementWhereabouts.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { fillElement } from './createFileElements.ts';
import { offerFile, takeOnUpload } from './keepUpload.ts';
import { toUploadableFile } from './toUploadableFile.ts';
import { UPLOAD_MARK, uploadElementFile, uploadElementImage } from './uploadActions.ts';

/** Whether the element, being there, still has room for the file. */
function isPlaceFree(element: MaybeElement, { replacement }: UploadEdit) {
  if (replacement) return getContentField(element, UPLOAD_MARK) === replacement.mark;
  return !getFile(element) && !getImage(element);
}

/**
 * Waits until the window has the element. That may lie on another board, or still be on its way to the service. Answers
 * false when the service has been asked, and there is no place for the file.
 */
const findPlace =
  (edit: UploadEdit, isSameUser: () => boolean): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { elementId } = edit;
    const isFound = () => {
      const element = getElementByIdSelector(getState(), { elementId });
      return !!element && isPlaceFree(element, edit);
    };
    while (!isFound() && isSameUser()) {
      if (selectIsSocketConnected(getState()) && (await dispatch(waitForEditsSaved(SECOND)))) {
        const isKnown = await dispatch(bringInElements([elementId], []));
        if (isKnown !== false) return isFound();
      }
      await delay(SECOND);
    }
    return true;
  };

/** Goes on with an upload whose page was closed, or whose owner had signed out. */
export const continueUpload =
  (edit: UploadEdit, draft: KeptDraft): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { elementId: id, fileKey, replacement, isNew, isTakenBack } = edit;
    const userId = getCurrentUserId(getState());
    const isSameUser = () => getCurrentUserId(getState()) === userId;
    const kept = takeOnUpload({ userId, edit, isKept: Promise.resolve(true), draft });
    const keptFile = await readKeptFile(fileKey);
    if (!keptFile) return kept.end();

    const hasPlace = await dispatch(findPlace(edit, isSameUser));
    if (!isSameUser()) return kept.release();
    const element = getElementByIdSelector(getState(), { elementId: id });
    if (!hasPlace || !element) {
      if (!element && !isTakenBack) dispatch(offerFile(fileKey, keptFile.name));
      return kept.end();
    }

    const file = await toUploadableFile(keptFile);
    const transactionId = IGNORE_UNDO_REDO_TRANSACTION_ID;
    if (replacement) await dispatch(uploadElementImage(id, file, { ...replacement, transactionId, kept }));
    else if (isNew) await dispatch(fillElement(id, { file, elementType: getElementType(element) ?? 'FILE' }, kept));
    else await dispatch(uploadElementFile(id, file, kept));
  };
