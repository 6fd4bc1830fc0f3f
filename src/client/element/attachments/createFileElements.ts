import { clamp, limitAsync } from 'es-toolkit';
import { flushSync } from 'react-dom';
import { ELEMENT_DEFAULT_WIDTH, ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementLocation, ImQVElementMap, MaybeElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isLocationInTrash, isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getContentField, getFile, getImage, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { AS_DETAIL_CARD, ATTACHMENT_FILE_TYPES } from '#common/files/fileConstants.ts';
import { isPreviewableFile, showFileInDetailView } from '#common/files/fileTypeUtils.ts';
import { isFileCompatibleWithImageElement, validateFile, validateImageFile } from '#common/files/fileValidator.ts';
import { IMAGE_SMALL_WIDTH_GRID } from '#common/images/imageConstants.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { randomString } from '#common/uid/randomString.ts';
import { getDefaultCanvasElementSize } from '../../canvas/layout/defaultElementSize.ts';
import { revealOnceDrawn } from '../../canvas/scroll/revealOnCanvas.ts';
import { canShift } from '../../components/collision/collisionActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getImageFileSize } from '../../utils/services/image/imageFileLoader.ts';
import { beforeStep } from '../../utils/undoRedo/comingSteps.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { createElements, deleteElement } from '../actions/elementCreateActions.ts';
import { getNewElementId } from '../actions/elementIdActions.ts';
import { updateMultipleElements } from '../actions/elementUpdateActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { measureFileIcon } from '../file/measureFileIcon.ts';
import { restoreReplacedImage } from '../image/imageActions.ts';
import { getNaturalWidth } from '../image/imageElementUtils.ts';
import { getElementByIdSelector, getElements } from '../selectors/elementSelector.ts';
import { getAttachment } from './attachmentsSelector.ts';
import { type AddedFiles, type KeptUpload, keepUpload } from './keepUpload.ts';
import { layOutInRows } from './layOutInRows.ts';
import { revealInListOnceDrawn } from './revealInListOnceDrawn.ts';
import { toUploadableFile } from './toUploadableFile.ts';
import { maySend, showAttachmentErrors } from './upload.ts';
import { uploadElementFile, uploadElementImage } from './uploadActions.ts';
import { readUrlFromFile } from './urlFileParsers.ts';

type Plan = { file: File; elementType: ElementType; content?: ElementContent; size: Size };

/** The height in grid units that a preview is given at once where nothing would make way for it. */
const PAGE_HEIGHT = 56;

/** The size in grid units before anything is stored. */
const guessSize =
  (file: File): AppThunk<Size> =>
  (_dispatch, getState) => {
    const state = getState();
    if (showFileInDetailView(file)) {
      const content = { ...AS_DETAIL_CARD, file: { mime: file.type } };
      return getDefaultCanvasElementSize({ elementType: ElementType.FILE_TYPE, content });
    }
    const icon = measureFileIcon(file.name, getGridSize(state));
    // The icon may turn into a card when its preview comes, and what stands below it then makes way.
    return isPreviewableFile(file.name)
      ? { width: ELEMENT_DEFAULT_WIDTH, height: canShift(state) ? icon.height : PAGE_HEIGHT }
      : icon;
  };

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

/** So many files are read at once. All of a large number would hold up the page. */
const FILES_AT_ONCE = 6;

/** What a file is to become, or why it is refused. */
const planElement =
  (chosenFile: File, isImageWanted: boolean): AppThunk<Promise<Plan | string>> =>
  async (dispatch) => {
    if (!(await isReadable(chosenFile))) return `"${chosenFile.name}" cannot be read. A folder has to be zipped first`;
    const file = await toUploadableFile(chosenFile);
    if (isFileCompatibleWithImageElement(file)) return planImage(file);
    const refusal = isImageWanted && validateImageFile(file);
    if (refusal) return `${refusal.message}. ${refusal.explanation}`;

    const url = await readUrlFromFile(file);
    if (url) {
      const link = { elementType: ElementType.LINK_TYPE, content: { url } };
      return { ...link, file, size: getDefaultCanvasElementSize(link) };
    }

    const refused = validateFile(file)?.message;
    if (refused) return refused;
    const content = { ...nameUpload(file), ...(showFileInDetailView(file) && AS_DETAIL_CARD) };
    return { file, elementType: ElementType.FILE_TYPE, content, size: dispatch(guessSize(file)) };
  };

function spreadLocations(plans: Plan[], location: ElementLocation): ElementLocation[] {
  if (!isLocationOnCanvas(location)) return plans.map(() => location);
  const corner = { x: Number(location.position?.x ?? 0), y: Number(location.position?.y ?? 0) };
  return layOutInRows(
    plans.map(({ size }) => size),
    corner,
  ).map((position) => ({ ...location, position }));
}

const getUploadId = (element: MaybeElement) => getContentField(element, 'uploadId');

/** Whether the element was made for the file, or copied from such a one, and has not got it yet. */
const isEmptyPlace = (element: MaybeElement, uploadId: unknown) =>
  getUploadId(element) === uploadId && !getImage(element) && !getFile(element);

const findEmptyPlaceIds = (elements: ImQVElementMap, uploadId: unknown) => [
  ...elements.filter((element) => isEmptyPlace(element, uploadId)).keys(),
];

/** The copies that were made of the element while the file was on its way get the file too. */
const fillCopies =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const elements = getElements(getState());
    const element = elements.get(id);
    const [uploadId, image, file] = [getUploadId(element), getImage(element), getFile(element)];
    if (!uploadId || !(image || file)) return;
    const changes = image ? { image } : { file, uploadedTime: getContentField(element, 'uploadedTime') };
    const updates = findEmptyPlaceIds(elements, uploadId).map((copyId) => ({ id: copyId, changes }));
    if (updates.length > 0)
      dispatch(updateMultipleElements({ updates, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
  };

type Filling = Pick<Plan, 'file' | 'elementType'>;

const sendIntoElement =
  (id: string, { file, elementType }: Filling, kept?: KeptUpload, passOn?: () => void): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const transactionId = IGNORE_UNDO_REDO_TRANSACTION_ID;
    if (elementType === ElementType.LINK_TYPE) return;
    if (elementType === ElementType.IMAGE_TYPE)
      await dispatch(uploadElementImage(id, file, { transactionId, kept, passOn }));
    else await dispatch(uploadElementFile(id, file, kept, passOn));
    dispatch(fillCopies(id));

    // An element whose upload failed is deleted: it has nothing to show, so nobody could take it away.
    const element = getElementByIdSelector(getState(), { elementId: id });
    const isEmpty = !getFile(element) && !getImage(element) && !getAttachment(getState(), id);
    if (!isEmpty) return;
    dispatch(restoreReplacedImage(id));
    dispatch(deleteElement({ id, transactionId }));
  };

/** Uploads the file for which the element was made. If that is taken away, a copy of it gets the file. */
export const fillElement =
  (id: string, filling: Filling, kept?: KeptUpload): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    const uploadId = getUploadId(getElements(getState()).get(id));
    let heirId: string | undefined;
    let searched: ImQVElementMap | undefined;
    let copyIds: string[] = [];

    function passOn() {
      const elements = getElements(getState());
      if (!uploadId || elements === searched) return;
      // A copy is a new element. Any other edit must not cost work for each element of the board.
      if (elements.size !== searched?.size) copyIds = findEmptyPlaceIds(elements, uploadId);
      searched = elements;
      const placeIds = copyIds.filter(
        (elementId) =>
          isEmptyPlace(elements.get(elementId), uploadId) &&
          !isLocationInTrash(getLocation(elements.get(elementId))) &&
          maySend(getState(), { elementId, fileType: ATTACHMENT_FILE_TYPES.FILE }),
      );
      if (heirId && placeIds.includes(heirId)) return;
      heirId = placeIds[0];
      if (!heirId) return;
      const keptFile = kept && { file: filling.file, fileKey: kept.edit.fileKey, isKept: kept.isKept };
      const heirsRecord = keptFile && dispatch(keepUpload(keptFile, { elementId: heirId, isNew: true }));
      void dispatch(sendIntoElement(heirId, filling, heirsRecord));
    }
    return dispatch(sendIntoElement(id, filling, kept, passOn));
  };

export type FileCreation = {
  files: File[];
  /** A function finds the place for what the files are to become. */
  location: ElementLocation | ((elements: Omit<Plan, 'file'>[]) => ElementLocation | undefined);
  creationSource?: ElementCreationSource;
  /** Whether their list scrolls to them, which may be long and only about to open. */
  isRevealed?: boolean;
  onCreate?: (elements: { id: string; location: ElementLocation }[]) => void;
};

/** Makes an element of each file, all in one undo step. Answers the uploads that have begun. */
const createAndFill =
  (
    { files, creationSource, isRevealed, ...creation }: FileCreation,
    added?: AddedFiles,
  ): AppThunk<Promise<Promise<void>[]>> =>
  async (dispatch) => {
    const isImageWanted = creationSource === ElementCreationSource.IMAGE_UPLOAD_POPUP;
    const plan = limitAsync((file: File) => dispatch(planElement(file, isImageWanted)), FILES_AT_ONCE);
    const outcomes = await beforeStep(Promise.all(files.map((file) => plan(file))));
    const plans = outcomes.flatMap((outcome, index) =>
      typeof outcome === 'string' ? [] : { ...outcome, kept: added?.files[index] },
    );
    const refusals = outcomes.filter((outcome) => typeof outcome === 'string');
    if (refusals.length > 0) dispatch(showAttachmentErrors(refusals));

    if (plans.length === 0) return [];

    const location = typeof creation.location === 'function' ? creation.location(plans) : creation.location;
    if (!location) return [];
    const locations = spreadLocations(plans, location);
    const uploads = unlessRefused(() => {
      const planned = plans.map((plan) => ({ plan, id: dispatch(getNewElementId()) }));
      const elements = planned.map(({ id, plan: { elementType, content } }, index) => ({
        ...{ id, elementType, content, creationSource },
        location: locations[index] ?? location,
      }));
      // What is selected before it is drawn scrolls into view, but people may have pointed at the place.
      flushSync(() => dispatch(createElements({ elements })));
      creation.onCreate?.(elements);
      if (isRevealed) revealInListOnceDrawn(elements[0].id);
      // Nobody has pointed at the place.
      if (typeof creation.location === 'function') dispatch(revealOnceDrawn(elements.map(({ id }) => id)));
      return planned.map(({ id, plan }) => {
        const isUpload = plan.elementType !== ElementType.LINK_TYPE;
        const kept = isUpload && plan.kept && dispatch(keepUpload(plan.kept, { elementId: id, isNew: true }));
        return dispatch(fillElement(id, plan, kept || undefined));
      });
    });
    return uploads ?? [];
  };

/** Makes an image, a link or a file element of each file. Ends when the uploads have. */
export const createElementsFromFiles =
  (creation: FileCreation, added?: AddedFiles): AppThunk<Promise<void>> =>
  async (dispatch) => {
    // From now on each upload has a record of its own.
    const uploads = await dispatch(createAndFill(creation, added)).finally(() => added?.end());
    await Promise.all(uploads);
  };
