import { delay } from 'es-toolkit';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import {
  type AttachmentData,
  attachmentKept,
  attachmentSetData,
  attachmentUploadComplete,
  attachmentUploadFailed,
  attachmentUploadProgress,
  attachmentUploadStart,
} from './attachmentActions.ts';
import type { UploadTarget } from './attachmentsService.ts';
import { type KeptUpload, offerFile } from './keepUpload.ts';
import { registerUpload } from './runningUploads.ts';
import { sendFile } from './sendFile.ts';

export const showAttachmentErrors = (attachmentErrors: string[]) =>
  openErrorNotice({ errorNoticeId: ATTACHMENT_ERROR.GENERAL_ERROR, data: { attachmentErrors } });

export function maySend(state: RootState, { elementId, imageType }: UploadTarget) {
  if (getCurrentUserIsGuest(state)) return false;
  if (imageType === IMAGE_TYPES.AVATAR) return true;
  const element = getElementByIdSelector(state, { elementId });
  return validateElementTypeSavePermission(getElementPermissions(state, { elementId }), element);
}

export type Upload = {
  key: string;
  file: File;
  target: UploadTarget;
  readData: () => Promise<AttachmentData>;
  failureMessage: string;
  /** The undo step that the upload is part of. */
  transactionId?: number;
  /** Whether the element, being there, has room for this file. */
  isWanted?: (element: ImQVElement) => boolean;
  /** The file's record on this device. Whoever stores the answer ends it. */
  kept?: KeptUpload;
  /** Called as long as the element is gone, in case that there is another place for the file. */
  passOn?: () => void;
};

/**
 * How long a stored file waits for its preview, with which a browser may never be done. The service finds out the size of a
 * picture itself.
 */
const PREVIEW_TIME = MINUTE;

/** Answers undefined when the upload was stopped. */
const attemptUpload =
  (
    { key, file, target, readData, kept, transactionId }: Upload,
    setStop: (stop?: () => void) => void,
  ): AppThunk<Promise<{ data?: AttachmentData; url?: string } | undefined>> =>
  async (dispatch, getState) => {
    const control = new AbortController();
    const { signal } = control;
    setStop(() => {
      setStop(undefined);
      control.abort();
      dispatch(attachmentUploadFailed(key));
    });

    try {
      const isSent = maySend(getState(), target);
      if (kept && !isSent) throw new Error('The right to save here has ended');
      if (isSent) dispatch(attachmentUploadStart(key, file.size));
      void kept?.isKept.then((isKept) => signal.aborted || dispatch(attachmentKept(key, isKept)));
      const showing = readData().then((data) => {
        signal.throwIfAborted();
        dispatch(attachmentSetData(key, data, transactionId));
        return data;
      });
      if (!isSent) return { data: await showing };

      const onProgress = (loaded: number, isServiceFull?: boolean) =>
        signal.aborted || dispatch(attachmentUploadProgress(key, loaded, isServiceFull));
      const sending = dispatch(sendFile(file, target, { signal, onProgress }));
      const waiting = sending.then(() => delay(PREVIEW_TIME, control));
      const [data, url] = await Promise.all([Promise.race([showing, waiting.then(() => undefined)]), sending]);
      dispatch(attachmentUploadComplete(key));
      return { data, url };
    } catch (error) {
      if (signal.aborted) return undefined;
      throw error;
    } finally {
      setStop(undefined);
      // One half of the upload may have failed before the other was through.
      control.abort();
    }
  };

/**
 * Shows the file at once and sends it, unless the user cannot save: then it is only shown. An undo that takes the
 * element away stops the upload, and the redo begins it anew.
 * Answers the data with the stored address, or nothing. A refused file is offered to its owner; a stopped upload is not.
 */
export const upload =
  (options: Upload): AppThunk<Promise<(AttachmentData & { url: string }) | undefined>> =>
  async (dispatch, getState) => {
    const { key, file, target, kept, passOn, failureMessage, isWanted = () => true } = options;
    function isAwaited() {
      if (target.imageType === IMAGE_TYPES.AVATAR) return true;
      const element = getElementByIdSelector(getState(), target);
      return !!element && !isLocationInTrash(getLocation(element)) && isWanted(element);
    }
    const refuse = () =>
      dispatch(kept ? offerFile(kept.edit.fileKey, file.name) : showAttachmentErrors([failureMessage]));
    const { elementId } = target;
    const { waitUntilAwaited, setStop, isLost, end } = registerUpload({ key, elementId, isAwaited, kept, passOn });

    try {
      while (await waitUntilAwaited()) {
        const outcome = await dispatch(attemptUpload(options, setStop));
        if (outcome) return outcome.url ? { ...outcome.data, url: outcome.url } : undefined;
      }
      if (isLost()) refuse();
    } catch (error) {
      manuallyReportError({ errorMessage: failureMessage, error });
      dispatch(attachmentUploadFailed(key));
      refuse();
    } finally {
      end();
    }
    return undefined;
  };
