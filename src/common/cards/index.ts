import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { getShownCaption } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getTextContent, getTitle } from '../elements/utils/elementPropertyUtils.ts';
import { cardOrDocumentHasContent } from '../elements/utils/elementTrashUtils.ts';
import { CARD_DISPLAY_NAME } from './cardConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.CARD_TYPE, () => ({ textContent: null }));

export const registerCard = defineElementType({
  elementType: ElementType.CARD_TYPE,
  objectConstructorFn,
  displayName: CARD_DISPLAY_NAME,
  searchedTexts: [getTitle, getShownCaption, getTextContent],
  isWorthRestoring: cardOrDocumentHasContent,
  isDeletedForGood: (card) => !cardOrDocumentHasContent(card),
});
