import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { CARD_DISPLAY_NAME } from './cardConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.CARD_TYPE, () => ({ textContent: null }));

export const registerCard = defineElementType({
  elementType: ElementType.CARD_TYPE,
  objectConstructorFn,
  displayName: CARD_DISPLAY_NAME,
});
