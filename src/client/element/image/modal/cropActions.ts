import { isEqual } from 'es-toolkit';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { loadImageFromDataUrl } from '#client/utils/services/image/loadImage.ts';
import type { ElementImage, ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { getImageEditorData, type ImageEditorData } from '#common/images/imageEdits.ts';
import { getTurnedSize } from '#common/images/imageRotation.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { showAttachmentErrors } from '../../attachments/upload.ts';
import { uploadElementImage } from '../../attachments/uploadActions.ts';
import { getTurnedDrawingChanges } from '../drawing/turnedDrawingChanges.ts';
import { getPictureUrl } from './imageModalUtils.ts';

const JPEG_QUALITY = 0.92;

/** A crop changes no stroke, so those that somebody else is drawing meanwhile are kept. */
const NO_STROKES: string[] = [];

export const getWholeCrop = ({ width, height }: Size): ImageEditorData => ({ x: 0, y: 0, width, height, rotate: 0 });

async function renderCrop(picture: ElementImage & Size, crop: ImageEditorData) {
  const source = await loadImageFromDataUrl(getPictureUrl(picture) ?? '', 'anonymous');
  const canvas = new OffscreenCanvas(crop.width, crop.height);
  const context = canvas.getContext('2d');
  const turned = getTurnedSize(picture, crop.rotate);
  context?.translate(turned.width / 2 - crop.x, turned.height / 2 - crop.y);
  context?.rotate((crop.rotate * Math.PI) / 180);
  context?.drawImage(source, -picture.width / 2, -picture.height / 2, picture.width, picture.height);

  const format = picture.transparent ? 'png' : 'jpeg';
  const blob = await canvas.convertToBlob({ type: `image/${format}`, quality: JPEG_QUALITY });
  return new File([blob], `edited.${format}`, { type: blob.type });
}

/** Saves a crop. It is always cut from the unedited picture, which is kept, so it can be widened. Never rejects. */
export const saveCrop =
  (element: ElementLike, originalImage: ElementImage & Size, crop: ImageEditorData): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const id = getElementId(element) ?? '';
    const whole = getWholeCrop(originalImage);
    if (isEqual(crop, getImageEditorData(element) ?? whole)) return;
    // Somebody else may have put another picture there.
    const expected = { changes: { image: getImage(element) ?? null } };
    const turnedDrawing = getTurnedDrawingChanges(element, crop.rotate);
    if (isEqual(crop, whole)) {
      const changes = {
        image: originalImage,
        originalImage: null,
        imageEditorData: null,
        media: null,
        ...turnedDrawing,
      };
      return void dispatch(updateElement({ id, changes, touchedStrokeIds: NO_STROKES, expected }));
    }

    const file = await renderCrop(originalImage, crop).catch(() => undefined);
    if (!file) return void dispatch(showAttachmentErrors(['The image could not be edited']));
    await dispatch(
      uploadElementImage(id, file, {
        changes: { originalImage, imageEditorData: crop, media: null, ...turnedDrawing },
        touchedStrokeIds: NO_STROKES,
        expected,
      }),
    );
  };
