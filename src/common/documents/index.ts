import { ELEMENT_DISPLAY_MODES } from '../elements/elementConstants.ts';
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { DOCUMENT_DISPLAY_NAME } from './documentConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.DOCUMENT_TYPE, () => ({
  textContent: null,
  displayMode: ELEMENT_DISPLAY_MODES.ICON_VIEW,
  showMedia: false,
}));

export const registerDocument = defineElementType({
  elementType: ElementType.DOCUMENT_TYPE,
  objectConstructorFn,
  displayName: DOCUMENT_DISPLAY_NAME,
});
