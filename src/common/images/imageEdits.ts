import type { ElementImage, MaybeElement } from '../elements/elementModel.ts';
import { getContentField, getImage } from '../elements/utils/elementPropertyUtils.ts';
import type { Point, Size } from '../maths/geometry/geometryTypes.ts';

/** The rectangle is in pixels of the unedited picture, after it has been turned by `rotate` degrees. */
export type ImageEditorData = Point & Size & { rotate: number };

/** The picture as it was before its first crop. */
export const getOriginalImage = (element: MaybeElement) =>
  getContentField<ElementImage>(element, 'originalImage') ?? getImage(element);

/** How the image was cropped and turned. Nothing for one that was never cropped. */
export const getImageEditorData = (element: MaybeElement) =>
  getContentField<ImageEditorData>(element, 'imageEditorData') ?? undefined;
