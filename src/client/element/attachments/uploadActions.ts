import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { ElementImage, ImQVElement } from '#common/elements/elementModel.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getContentField,
  getElementType,
  getFile,
  getImage,
  getLocation,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { ATTACHMENT_FILE_TYPES } from '#common/files/fileConstants.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { getFileType, getMimeTypeSupportsMediaPlayer } from '#common/files/fileTypeUtils.ts';
import { validateFile, validateImageFile } from '#common/files/fileValidator.ts';
import { getImageTypeForElementType } from '#common/media/getImageTypeForElementType.ts';
import { IMAGE_TYPES, type ImageType } from '#common/media/mediaConstants.ts';
import { randomString } from '#common/uid/randomString.ts';
import { getCurrentTime, MINUTE } from '#common/utils/timeUtil.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { imageFileLoader } from '../../utils/services/image/imageFileLoader.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import {
  type AttachmentData,
  attachmentSetData,
  attachmentUploadComplete,
  attachmentUploadFailed,
  attachmentUploadProgress,
  attachmentUploadStart,
  cleanElementAttachment,
} from './attachmentActions.ts';
import type { UploadTarget } from './attachmentsService.ts';
import { addFilmPoster } from './filmPoster.ts';
import { registerUpload } from './runningUploads.ts';
import { sendFile } from './sendFile.ts';
import { toUploadableFile } from './toUploadableFile.ts';

/** Names in an element's content the upload that is to replace its picture. */
const UPLOAD_MARK = 'replacingUpload';

export const showAttachmentErrors = (attachmentErrors: string[]) =>
  openErrorNotice({ errorNoticeId: ATTACHMENT_ERROR.GENERAL_ERROR, data: { attachmentErrors } });

function maySend(state: RootState, { elementId, imageType }: UploadTarget) {
  if (getCurrentUserIsGuest(state)) return false;
  if (imageType === IMAGE_TYPES.AVATAR) return true;
  const element = getElementByIdSelector(state, { elementId });
  return validateElementTypeSavePermission(getElementPermissions(state, { elementId }), element);
}

type Upload<Data> = {
  key: string;
  file: File;
  target: UploadTarget;
  readData: () => Promise<Data>;
  failureMessage: string;
  /** Whether the element, being there, has room for this file. */
  isWanted?: (element: ImQVElement) => boolean;
};

/** Undefined when it was stopped. */
const attemptUpload =
  <Data extends AttachmentData>(
    { key, file, target, readData }: Upload<Data>,
    { setStop, isRepeat }: { setStop: (stop?: () => void) => void; isRepeat: boolean },
  ): AppThunk<Promise<{ data: Data; url?: string } | undefined>> =>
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
      if (isSent) dispatch(attachmentUploadStart(key, file.size));
      const showing = readData().then((data) => {
        signal.throwIfAborted();
        dispatch(attachmentSetData(key, data));
        return data;
      });
      if (!isSent) return { data: await showing };

      const onProgress = (loaded: number) => signal.aborted || dispatch(attachmentUploadProgress(key, loaded));
      const send = async () => {
        // The service must have heard that the element is back.
        if (isRepeat) await dispatch(waitForEditsSaved(MINUTE));
        return dispatch(sendFile(file, target, { signal, onProgress }));
      };
      const [data, url] = await Promise.all([showing, send()]);
      dispatch(attachmentUploadComplete(key));
      return { data, url };
    } catch (error) {
      if (signal.aborted) return undefined;
      throw error;
    } finally {
      setStop(undefined);
      // Of the two halves, one may have failed before the other was through.
      control.abort();
    }
  };

/**
 * Shows the file at once and sends it, unless the user cannot save: then it only stays on show. An undo that takes the
 * element away stops the upload, and the redo begins it anew.
 * Answers the data with the stored address, or nothing. A failure is told to the user; a stopped upload is not.
 */
const upload =
  <Data extends AttachmentData>(options: Upload<Data>): AppThunk<Promise<(Data & { url: string }) | undefined>> =>
  async (dispatch, getState) => {
    const { key, target, failureMessage, isWanted = () => true } = options;
    function isAwaited() {
      if (target.imageType === IMAGE_TYPES.AVATAR) return true;
      const element = getElementByIdSelector(getState(), target);
      return !!element && !isLocationInTrash(getLocation(element)) && isWanted(element);
    }
    const { waitUntilAwaited, setStop, end } = registerUpload(key, isAwaited);

    try {
      for (let isRepeat = false; await waitUntilAwaited(); isRepeat = true) {
        const outcome = await dispatch(attemptUpload(options, { setStop, isRepeat }));
        if (outcome) return outcome.url ? { ...outcome.data, url: outcome.url } : undefined;
      }
    } catch (error) {
      manuallyReportError({ errorMessage: failureMessage, error });
      dispatch(attachmentUploadFailed(key));
      dispatch(showAttachmentErrors([failureMessage]));
    } finally {
      end();
    }
    return undefined;
  };

const describeFile = (file: File) => ({ filename: file.name, size: file.size, ...getFileType(file) });

type ImageUploadOptions = {
  imageType?: ImageType;
  /** Keeps this upload apart from that of the element's own picture. */
  keySuffix?: string;
  isWanted?: Upload<unknown>['isWanted'];
};

/** Uploads a picture for an element or an avatar. Answers the record for the caller to store, or nothing; never rejects. */
export const uploadImageAttachment =
  (
    elementId: string,
    chosenFile: File,
    options: ImageUploadOptions = {},
  ): AppThunk<Promise<ElementImage | undefined>> =>
  async (dispatch) => {
    const { imageType = IMAGE_TYPES.ELEMENT, keySuffix = '', isWanted } = options;
    const file = await toUploadableFile(chosenFile);
    const refusal = validateImageFile(file);
    if (refusal) return void dispatch(showAttachmentErrors([refusal.message]));

    async function readData() {
      const { imageDataUri: dataUri, size, transparent } = await imageFileLoader(file);
      return { ...describeFile(file), type: FileType.IMAGE, ...size, dataUri, transparent };
    }
    const target = { elementId, fileType: ATTACHMENT_FILE_TYPES.IMAGE, imageType };
    const key = elementId + keySuffix;
    const stored = await dispatch(
      upload({ key, file, target, readData, isWanted, failureMessage: 'The image failed to upload' }),
    );
    return (
      stored && { original: stored.url, width: stored.width, height: stored.height, transparent: stored.transparent }
    );
  };

type UploadedImageOptions = Partial<Pick<ElementUpdate, 'changes' | 'touchedStrokeIds'>> & { transactionId?: number };

/**
 * Uploads a picture and makes it the element's `image`, in one update with `changes`. The service adds the smaller copies.
 * Its undo step begins with the upload: an undo then means this picture, and what was undone meanwhile keeps its redo.
 */
export const uploadElementImage =
  (
    id: string,
    file: File,
    { changes, transactionId = getNewTransactionId(), ...options }: UploadedImageOptions = {},
  ): AppThunk<Promise<ElementImage | undefined>> =>
  async (dispatch, getState) => {
    const getElement = () => getElementByIdSelector(getState(), { elementId: id });
    const getMark = (element = getElement()) => getContentField(element, UPLOAD_MARK) ?? null;
    const imageType = getImageTypeForElementType(getElementType(getElement()));
    const hasStep =
      transactionId !== IGNORE_UNDO_REDO_TRANSACTION_ID &&
      maySend(getState(), { elementId: id, fileType: ATTACHMENT_FILE_TYPES.IMAGE, imageType });

    const earlier = getImage(getElement());
    const [earlierMark, mark] = [getMark(), hasStep ? randomString(8) : null];
    if (hasStep) dispatch(updateElement({ id, changes: { [UPLOAD_MARK]: mark }, transactionId }));
    const isWanted = (element: ImQVElement) =>
      getMark(element) === mark && (hasStep || getImage(element)?.original === earlier?.original);
    const image = await dispatch(uploadImageAttachment(id, file, { imageType, isWanted }));

    const markChange = hasStep && { [UPLOAD_MARK]: null };
    if (image)
      dispatch(updateElement({ ...options, id, changes: { ...changes, image, ...markChange }, transactionId }));
    else if (hasStep && getMark() === mark) {
      const withdrawal = {
        id,
        changes: { [UPLOAD_MARK]: earlierMark },
        transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID,
      };
      dispatch(updateElement(withdrawal));
    }
    return image;
  };

/** Fills an empty file element. No step of its own: undoing the creation takes the file along. */
export const uploadElementFile =
  (id: string, file: File): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const refusal = validateFile(file);
    if (refusal) return void dispatch(showAttachmentErrors([refusal.message]));

    const target = { elementId: id, fileType: ATTACHMENT_FILE_TYPES.FILE };
    const readData = async () => describeFile(file);
    const stored = await dispatch(
      upload({
        ...{ key: id, file, target, readData, failureMessage: `"${file.name}" failed to upload` },
        isWanted: (element) => !getFile(element),
      }),
    );
    if (!stored) return;

    const changes = { file: stored, uploadedTime: getCurrentTime() };
    dispatch(updateElement({ id, changes, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    dispatch(cleanElementAttachment(id));
    if (getMimeTypeSupportsMediaPlayer(file.type) === FileType.VIDEO) void dispatch(addFilmPoster(id, file));
  };
