/*
 * Chooses the kind of picture that belongs to an element; a missing type, or one without its own
 * entry, counts as `ELEMENT`.
 */
import { ElementType } from '../elements/elementTypes.ts';
import { IMAGE_TYPES, type ImageType } from './mediaConstants.ts';

const OWN_IMAGE_TYPES: Partial<Record<ElementType, ImageType>> = {
  [ElementType.LINK_TYPE]: IMAGE_TYPES.LINK,
  [ElementType.BOARD_TYPE]: IMAGE_TYPES.BOARD,
  [ElementType.FILE_TYPE]: IMAGE_TYPES.FILE,
};

export const getImageTypeForElementType = (elementType: ElementType | undefined): ImageType =>
  (elementType && OWN_IMAGE_TYPES[elementType]) ?? IMAGE_TYPES.ELEMENT;
