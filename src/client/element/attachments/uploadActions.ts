import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { ElementImage } from '#common/elements/elementModel.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { ATTACHMENT_FILE_TYPES } from '#common/files/fileConstants.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { getFileType, getMimeTypeSupportsMediaPlayer } from '#common/files/fileTypeUtils.ts';
import { validateFile, validateImageFile } from '#common/files/fileValidator.ts';
import { getImageTypeForElementType } from '#common/media/getImageTypeForElementType.ts';
import { IMAGE_TYPES, type ImageType } from '#common/media/mediaConstants.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { openErrorModal } from '../../components/error/errorModalActions.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { imageFileLoader } from '../../utils/services/image/imageFileLoader.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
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
import { cancelUpload, registerUpload } from './runningUploads.ts';
import { sendFile } from './sendFile.ts';
import { toUploadableFile } from './toUploadableFile.ts';

export const showAttachmentErrors = (attachmentErrors: string[]) =>
  openErrorModal(ATTACHMENT_ERROR.GENERAL_ERROR, { attachmentErrors });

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
};

/**
 * Shows the file at once and sends it, unless the user cannot save: then it only stays on show.
 * Answers the data with the stored address, or nothing. A failure is told to the user; a cancelled upload is not.
 */
const upload =
  <Data extends AttachmentData>({
    key,
    file,
    target,
    readData,
    failureMessage,
  }: Upload<Data>): AppThunk<Promise<(Data & { url: string }) | undefined>> =>
  async (dispatch, getState) => {
    // Of two pictures for one place the later must win, however long the first takes.
    cancelUpload(key);
    const control = new AbortController();
    const { signal } = control;
    const unregister = registerUpload(key, () => {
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
      if (!isSent) return void (await showing);

      const onProgress = (loaded: number) => signal.aborted || dispatch(attachmentUploadProgress(key, loaded));
      const [data, url] = await Promise.all([showing, dispatch(sendFile(file, target, { signal, onProgress }))]);
      dispatch(attachmentUploadComplete(key));
      return { ...data, url };
    } catch (error) {
      if (signal.aborted) return undefined;
      manuallyReportError({ errorMessage: failureMessage, error });
      dispatch(attachmentUploadFailed(key));
      dispatch(showAttachmentErrors([failureMessage]));
      return undefined;
    } finally {
      unregister();
      // Of the two halves, one may have failed before the other was through.
      control.abort();
    }
  };

const describeFile = (file: File) => ({ filename: file.name, size: file.size, ...getFileType(file) });

type ImageUploadOptions = {
  imageType?: ImageType;
  /** Keeps this upload apart from that of the element's own picture. */
  keySuffix?: string;
};

/** Uploads a picture for an element or an avatar. Answers the record for the caller to store, or nothing; never rejects. */
export const uploadImageAttachment =
  (
    elementId: string,
    chosenFile: File,
    options: ImageUploadOptions = {},
  ): AppThunk<Promise<ElementImage | undefined>> =>
  async (dispatch) => {
    const { imageType = IMAGE_TYPES.ELEMENT, keySuffix = '' } = options;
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
      upload({ key, file, target, readData, failureMessage: 'The image failed to upload' }),
    );
    return (
      stored && { original: stored.url, width: stored.width, height: stored.height, transparent: stored.transparent }
    );
  };

type UploadedImageOptions = Partial<Pick<ElementUpdate, 'changes' | 'touchedStrokeIds'>> & { transactionId?: number };

/** Uploads a picture and makes it the element's `image`, in one update with `changes`. The service adds the smaller copies. */
export const uploadElementImage =
  (
    id: string,
    file: File,
    { changes, ...options }: UploadedImageOptions = {},
  ): AppThunk<Promise<ElementImage | undefined>> =>
  async (dispatch, getState) => {
    const imageType = getImageTypeForElementType(getElementType(getElementByIdSelector(getState(), { elementId: id })));
    const image = await dispatch(uploadImageAttachment(id, file, { imageType }));
    if (image) dispatch(updateElement({ ...options, id, changes: { ...changes, image } }));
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
      upload({ key: id, file, target, readData, failureMessage: `"${file.name}" failed to upload` }),
    );
    if (!stored) return;

    const changes = { file: stored, uploadedTime: getCurrentTime() };
    dispatch(updateElement({ id, changes, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    dispatch(cleanElementAttachment(id));
    if (getMimeTypeSupportsMediaPlayer(file.type) === FileType.VIDEO) void dispatch(addFilmPoster(id, file));
  };
