import { ELEMENT_DISPLAY_MODES } from '../elements/elementConstants.ts';
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { FILE_DISPLAY_NAME } from './fileConstants.ts';

const objectConstructorFn = createObjectConstructor(ElementType.FILE_TYPE, () => ({
  file: null,
  previewReady: false,
  displayMode: ELEMENT_DISPLAY_MODES.ICON_VIEW,
}));

export const registerFile = defineElementType({
  elementType: ElementType.FILE_TYPE,
  objectConstructorFn,
  displayName: FILE_DISPLAY_NAME,
});
