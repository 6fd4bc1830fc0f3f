import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { getShownCaption } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { imageHasContent } from '../elements/utils/elementTrashUtils.ts';
import { IMAGE_DISPLAY_NAME } from './imageConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.IMAGE_TYPE, () => ({ image: null }));

export const registerImage = defineElementType({
  elementType: ElementType.IMAGE_TYPE,
  objectConstructorFn,
  displayName: IMAGE_DISPLAY_NAME,
  searchedTexts: [getShownCaption],
  isWorthRestoring: imageHasContent,
  isDeletedForGood: (image) => !imageHasContent(image),
});
