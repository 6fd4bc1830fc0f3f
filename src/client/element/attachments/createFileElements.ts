import { clamp } from 'es-toolkit';
import {
  DEFAULT_ICON_VIEW_HEIGHT,
  DEFAULT_ICON_VIEW_WIDTH,
  ELEMENT_DEFAULT_WIDTH,
  ElementCreationSource,
} from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getContentField, getFile, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { AS_DETAIL_CARD } from '#common/files/fileConstants.ts';
import { isPreviewableFile, showFileInDetailView } from '#common/files/fileTypeUtils.ts';
import { isFileCompatibleWithImageElement, validateFile, validateImageFile } from '#common/files/fileValidator.ts';
import { IMAGE_SMALL_WIDTH_GRID } from '#common/images/imageConstants.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { randomString } from '#common/uid/randomString.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getImageFileSize } from '../../utils/services/image/imageFileLoader.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { createElements, deleteElement } from '../actions/elementCreateActions.ts';
import { getNewElementId } from '../actions/elementIdActions.ts';
import { updateMultipleElements } from '../actions/elementUpdateActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { getNaturalWidth } from '../image/imageElementUtils.ts';
import { getElementByIdSelector, getElements } from '../selectors/elementSelector.ts';
import { getAttachment } from './attachmentsSelector.ts';
import { layOutInRows } from './layOutInRows.ts';
import { toUploadableFile } from './toUploadableFile.ts';
import { showAttachmentErrors } from './upload.ts';
import { uploadElementFile, uploadElementImage } from './uploadActions.ts';
import { readUrlFromFile } from './urlFileParsers.ts';

/** In grid units. Of a card whose preview is still to come, the height is a guess. */
const ICON_SIZE = { width: DEFAULT_ICON_VIEW_WIDTH, height: DEFAULT_ICON_VIEW_HEIGHT };
const CARD_SIZE = { width: ELEMENT_DEFAULT_WIDTH, height: 30 };
const PAGE_SIZE = { width: ELEMENT_DEFAULT_WIDTH, height: 56 };

type Plan = { file: File; elementType: ElementType; content?: ElementContent; size: Size };

/** An icon may turn into a card when its preview comes. */
function guessSize(file: File) {
  if (isPreviewableFile(file.name)) return PAGE_SIZE;
  return showFileInDetailView(file) ? CARD_SIZE : ICON_SIZE;
}

const nameUpload = ({ name }: File) => ({ uploadFilename: name, uploadId: randomString(8) });

async function planImage(file: File): Promise<Plan | string> {
  const refusal = validateImageFile(file);
  if (refusal) return refusal.message;
  const pixels = await getImageFileSize(file).catch(() => undefined);
  if (!pixels) return `"${file.name}" cannot be shown as an image`;

  // A small picture is not blown up further than its caption needs.
  const width = clamp(getNaturalWidth(pixels.width), IMAGE_SMALL_WIDTH_GRID, ELEMENT_DEFAULT_WIDTH);
  const size = { width, height: (width * pixels.height) / pixels.width };
  const content = { width, ...nameUpload(file), uploadSize: pixels };
  return { file, elementType: ElementType.IMAGE_TYPE, content, size };
}

/** A dropped folder looks like a file until it is read. */
const isReadable = (file: File) =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    );

/** What a file is to become, or why it is refused. */
async function planElement(chosenFile: File, isImageWanted: boolean): Promise<Plan | string> {
  if (!(await isReadable(chosenFile))) return `"${chosenFile.name}" cannot be read. A folder has to be zipped first`;
  const file = await toUploadableFile(chosenFile);
  if (isFileCompatibleWithImageElement(file)) return planImage(file);
  const refusal = isImageWanted && validateImageFile(file);
  if (refusal) return `${refusal.message}. ${refusal.explanation}`;

  const url = await readUrlFromFile(file);
  if (url) return { file, elementType: ElementType.LINK_TYPE, content: { url }, size: CARD_SIZE };

  const content = { ...nameUpload(file), ...(showFileInDetailView(file) && AS_DETAIL_CARD) };
  return validateFile(file)?.message ?? { file, elementType: ElementType.FILE_TYPE, content, size: guessSize(file) };
}

function spreadLocations(plans: Plan[], location: ElementLocation): ElementLocation[] {
  if (!isLocationOnCanvas(location)) return plans.map(() => location);
  const corner = { x: Number(location.position?.x ?? 0), y: Number(location.position?.y ?? 0) };
  return layOutInRows(
    plans.map(({ size }) => size),
    corner,
  ).map((position) => ({ ...location, position }));
}

/** What was copied while the file was on its way gets it too. */
const fillCopies =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const elements = getElements(getState());
    const element = elements.get(id);
    const [uploadId, image, file] = [getContentField(element, 'uploadId'), getImage(element), getFile(element)];
    if (!uploadId || !(image || file)) return;
    const changes = image ? { image } : { file, uploadedTime: getContentField(element, 'uploadedTime') };
    const copies = elements.filter(
      (copy) => getContentField(copy, 'uploadId') === uploadId && !getImage(copy) && !getFile(copy),
    );
    const updates = [...copies.keys()].map((copyId) => ({ id: copyId, changes }));
    if (updates.length > 0)
      dispatch(updateMultipleElements({ updates, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
  };

const fillElement =
  (id: string, { file, elementType }: Plan): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const transactionId = IGNORE_UNDO_REDO_TRANSACTION_ID;
    if (elementType === ElementType.LINK_TYPE) return;
    if (elementType === ElementType.IMAGE_TYPE) await dispatch(uploadElementImage(id, file, { transactionId }));
    else await dispatch(uploadElementFile(id, file));
    dispatch(fillCopies(id));

    // After a failed upload the element has nothing to show, so nobody could take it away.
    const element = getElementByIdSelector(getState(), { elementId: id });
    const isEmpty = !getFile(element) && !getImage(element) && !getAttachment(getState(), id);
    if (isEmpty) dispatch(deleteElement({ id, transactionId }));
  };

export type FileCreation = { files: File[]; location: ElementLocation; creationSource?: ElementCreationSource };

/** Makes an image, a link or a file element of each file, all in one undo step. Ends when the uploads have. */
export const createElementsFromFiles =
  ({ files, location, creationSource }: FileCreation): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const isImageWanted = creationSource === ElementCreationSource.IMAGE_UPLOAD_POPUP;
    const outcomes = await Promise.all(files.map((file) => planElement(file, isImageWanted)));
    const plans = outcomes.filter((outcome) => typeof outcome !== 'string');
    const refusals = outcomes.filter((outcome) => typeof outcome === 'string');
    if (refusals.length > 0) dispatch(showAttachmentErrors(refusals));

    const locations = spreadLocations(plans, location);
    const uploads = unlessRefused(() => {
      const planned = plans.map((plan) => ({ plan, id: dispatch(getNewElementId()) }));
      const elements = planned.map(({ id, plan: { elementType, content } }, index) => ({
        ...{ id, elementType, content, creationSource },
        location: locations[index] ?? location,
      }));
      dispatch(createElements({ elements }));
      return planned.map(({ id, plan }) => dispatch(fillElement(id, plan)));
    });
    await Promise.all(uploads ?? []);
  };
