import type { MaybeElement } from '../elements/elementModel.ts';
import { getContentField } from '../elements/utils/elementPropertyUtils.ts';
import type { Size } from '../maths/geometry/geometryTypes.ts';

// Pictures turn by quarters. All turns are in degrees.

export const getTurnedSize = ({ width, height }: Size, degrees: number): Size =>
  degrees % 180 === 0 ? { width, height } : { width: height, height: width };

export const getImageRotation = (element: MaybeElement) =>
  getContentField<{ rotate?: number }>(element, 'imageEditorData')?.rotate ?? 0;
