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
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { cleanElementAttachment } from './attachmentActions.ts';
import { addFilmPoster } from './filmPoster.ts';
import { toUploadableFile } from './toUploadableFile.ts';
import { maySend, showAttachmentErrors, type Upload, upload } from './upload.ts';

/** The content key that names the upload which is to replace the element's picture. */
const UPLOAD_MARK = 'replacingUpload';

const describeFile = (file: File) => ({ filename: file.name, size: file.size, ...getFileType(file) });

type ImageUploadOptions = {
  imageType?: ImageType;
  /** The suffix that keeps this upload apart from that of the element's own picture. */
  keySuffix?: string;
  isWanted?: Upload<unknown>['isWanted'];
};

/** Uploads a picture of an element or a user. Answers the record for the caller to store, or nothing; never rejects. */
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
 * Uploads a picture and makes it the element's `image`, along with `changes`. The service adds the smaller copies.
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

    // From now on the element holds another picture than that of the upload for which it was made.
    const markChange = hasStep && { [UPLOAD_MARK]: null, uploadId: null };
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

/** Fills an empty file element. This is no undo step of its own: undoing the creation takes the file along. */
export const uploadElementFile =
  (id: string, file: File): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const refusal = validateFile(file);
    if (refusal) return void dispatch(showAttachmentErrors([refusal.message]));

    const target = { elementId: id, fileType: ATTACHMENT_FILE_TYPES.FILE };
    const readData = async () => describeFile(file);
    const isWanted = (element: ImQVElement) => !getFile(element);
    const stored = await dispatch(
      upload({ key: id, file, target, readData, isWanted, failureMessage: `"${file.name}" failed to upload` }),
    );
    if (!stored) return;

    const changes = { file: stored, uploadedTime: getCurrentTime() };
    dispatch(updateElement({ id, changes, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    dispatch(cleanElementAttachment(id));
    if (getMimeTypeSupportsMediaPlayer(file.type) === FileType.VIDEO) void dispatch(addFilmPoster(id, file));
  };
