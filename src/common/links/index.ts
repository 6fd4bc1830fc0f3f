import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { LINK_DISPLAY_NAME } from './linkConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.LINK_TYPE, () => ({ url: null }));

export const registerLink = defineElementType({
  elementType: ElementType.LINK_TYPE,
  objectConstructorFn,
  displayName: LINK_DISPLAY_NAME,
});
