import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { always, never } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { CLONE_DISPLAY_NAME } from './cloneConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.CLONE_TYPE);

export const registerClone = defineElementType({
  elementType: ElementType.CLONE_TYPE,
  objectConstructorFn,
  displayName: CLONE_DISPLAY_NAME,
  searchedTexts: [],
  isWorthRestoring: always,
  isDeletedForGood: never,
});
