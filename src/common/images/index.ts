import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { getShownCaption } from '../elements/elementContentQueries.ts';
import type { MaybeElement } from '../elements/elementModel.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getImage } from '../elements/utils/elementPropertyUtils.ts';
import { imageHasContent } from '../elements/utils/elementTrashUtils.ts';
import { IMAGE_DISPLAY_NAME } from './imageConstants.ts';

declare module '../elements/elementModel.ts' {
  interface ContentFields {
    originalImage: unknown;
    imageEditorData: unknown;
    showFullAspectRatio: boolean;
    showBackground: boolean;
  }
}

const objectConstructorFn = createObjectConstructor(ElementType.IMAGE_TYPE, () => ({ image: null }));

/** The keywords of a picture that was found by a search. */
function getKeywords(element: MaybeElement) {
  const keywords = getImage(element)?.keywords;
  return Array.isArray(keywords) ? keywords.join(', ') : undefined;
}

export const registerImage = defineElementType({
  elementType: ElementType.IMAGE_TYPE,
  objectConstructorFn,
  displayName: IMAGE_DISPLAY_NAME,
  searchedTexts: [getShownCaption, getKeywords],
  isWorthRestoring: imageHasContent,
  isDeletedForGood: (image) => !imageHasContent(image),
});
