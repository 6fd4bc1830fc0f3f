import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { IMAGE_DISPLAY_NAME } from './imageConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.IMAGE_TYPE, () => ({ image: null }));

export const registerImage = defineElementType({
  elementType: ElementType.IMAGE_TYPE,
  objectConstructorFn,
  displayName: IMAGE_DISPLAY_NAME,
});
