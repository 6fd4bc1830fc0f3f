import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { ElementImage, ImQVElement } from '#common/elements/elementModel.ts';
import { getContentField, getElementType, getFile, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { ATTACHMENT_FILE_TYPES } from '#common/files/fileConstants.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { getFileType, getMimeTypeSupportsMediaPlayer } from '#common/files/fileTypeUtils.ts';
import { validateFile, validateImageFile } from '#common/files/fileValidator.ts';
import { getImageTypeForElementType } from '#common/media/getImageTypeForElementType.ts';
import { IMAGE_TYPES, type ImageType } from '#common/media/mediaConstants.ts';
import { randomString } from '#common/uid/randomString.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { imageFileLoader } from '../../utils/services/image/imageFileLoader.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { removeTransaction } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { cleanElementAttachment } from './attachmentActions.ts';
import { addFilmPoster } from './filmPoster.ts';
import { type KeptUpload, keepUpload } from './keepUpload.ts';
import { toUploadableFile } from './toUploadableFile.ts';
import { maySend, showAttachmentErrors, type Upload, upload } from './upload.ts';

/** The content key that names the upload which is to replace the element's picture. */
export const UPLOAD_MARK = 'replacingUpload';

function describeFile(file: File) {
  const { type, mime } = getFileType(file);
  return { filename: file.name, size: file.size, type, mime };
}

type ImageUploadOptions = {
  imageType?: ImageType;
  /** The suffix that keeps this upload apart from that of the element's own picture. */
  keySuffix?: string;
} & Pick<Upload, 'isWanted' | 'kept' | 'passOn' | 'transactionId'>;

/** Uploads a picture of an element or a user. Answers the record for the caller to store, or nothing; never rejects. */
export const uploadImageAttachment =
  (
    elementId: string,
    chosenFile: File,
    options: ImageUploadOptions = {},
  ): AppThunk<Promise<ElementImage | undefined>> =>
  async (dispatch) => {
    const { imageType = IMAGE_TYPES.ELEMENT, keySuffix = '', ...wish } = options;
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
      upload({ key, file, target, readData, failureMessage: 'The image failed to upload', ...wish }),
    );
    return (
      stored && { original: stored.url, width: stored.width, height: stored.height, transparent: stored.transparent }
    );
  };

type UploadedImageOptions = Partial<Pick<ElementUpdate, 'changes' | 'touchedStrokeIds' | 'expected'>> & {
  transactionId?: number;
  /** The file's record, where there is one already. */
  kept?: KeptUpload;
} & Pick<Upload, 'passOn'>;

/**
 * Uploads a picture and makes it the element's `image`, along with `changes`. The service adds the smaller copies.
 * Its undo step begins with the upload: an undo then means this picture, and what was undone meanwhile keeps its redo.
 */
export const uploadElementImage =
  (
    id: string,
    file: File,
    {
      changes,
      transactionId = getNewTransactionId(),
      kept: givenRecord,
      passOn,
      ...options
    }: UploadedImageOptions = {},
  ): AppThunk<Promise<ElementImage | undefined>> =>
  async (dispatch, getState) => {
    const getElement = () => getElementByIdSelector(getState(), { elementId: id });
    const getMark = (element = getElement()) => getContentField(element, UPLOAD_MARK) ?? null;
    const imageType = getImageTypeForElementType(getElementType(getElement()));
    const hasStep =
      transactionId !== IGNORE_UNDO_REDO_TRANSACTION_ID &&
      maySend(getState(), { elementId: id, fileType: ATTACHMENT_FILE_TYPES.IMAGE, imageType });

    const earlier = getImage(getElement());
    const knownMark = givenRecord?.edit.replacement?.mark;
    const [earlierMark, mark] = [knownMark ? null : getMark(), knownMark ?? (hasStep ? randomString(8) : null)];
    if (hasStep) dispatch(updateElement({ id, changes: { [UPLOAD_MARK]: mark }, transactionId }));
    const replacement = mark ? { ...options, changes: changes ?? {}, mark } : undefined;
    const kept = givenRecord ?? (replacement && dispatch(keepUpload(file, { elementId: id, replacement })));
    const isWanted = (element: ImQVElement) =>
      getMark(element) === mark && (!!mark || getImage(element)?.original === earlier?.original);
    const image = await dispatch(uploadImageAttachment(id, file, { imageType, isWanted, kept, passOn, transactionId }));

    // From now on the element holds another picture than that of the upload for which it was made.
    const markChange = mark && { [UPLOAD_MARK]: null, uploadId: null };
    if (image)
      dispatch(updateElement({ ...options, id, changes: { ...changes, image, ...markChange }, transactionId }));
    else if (mark && getMark() === mark) {
      // What had made way for the picture returns in the same step, which then goes as a whole.
      dispatch(updateElement({ id, changes: { [UPLOAD_MARK]: earlierMark }, transactionId }));
      if (hasStep) dispatch(removeTransaction(transactionId));
    }
    kept?.end();
    return image;
  };

/** Fills an empty file element. This is no undo step of its own: undoing the creation takes the file along. */
export const uploadElementFile =
  (id: string, file: File, givenRecord?: KeptUpload, passOn?: () => void): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const refusal = validateFile(file);
    if (refusal) return void dispatch(showAttachmentErrors([refusal.message]));

    const target = { elementId: id, fileType: ATTACHMENT_FILE_TYPES.FILE };
    const kept =
      givenRecord ?? (maySend(getState(), target) ? dispatch(keepUpload(file, { elementId: id })) : undefined);
    const readData = async () => describeFile(file);
    const isWanted = (element: ImQVElement) => !getFile(element);
    const stored = await dispatch(
      upload({
        ...{ key: id, file, target, readData, isWanted, kept, passOn },
        failureMessage: `"${file.name}" failed to upload`,
      }),
    );
    if (!stored) return kept?.end();

    const changes = { file: stored, uploadedTime: getCurrentTime() };
    dispatch(updateElement({ id, changes, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    kept?.end();
    dispatch(cleanElementAttachment(id));
    if (getMimeTypeSupportsMediaPlayer(file.type) === FileType.VIDEO) void dispatch(addFilmPoster(id, file));
  };
